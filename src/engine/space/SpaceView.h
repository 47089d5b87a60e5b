#pragma once

#include "engine/space/Camera.h"
#include "engine/ui/Graphic.h"

namespace engine {

/// Paints the space beneath its own object into its rectangle, as the foremost camera there sees it. A battle's lies on
/// a canvas behind the screens; a smaller one shows a single figure in a dialog.
///
/// What stands nearer is painted later. A spot that is `whole` counts as one, at its own depth.
class SpaceView : public Graphic {
 public:
  void Bind(Binding& bind) override;

  /// The one around an object that stands in space.
  static SpaceView* Of(const SceneObject& object);

  /// The camera that is shown; null when there is none.
  Camera* ShownCamera() const;
  /// The object that carries the foremost figure there, among those on the layer; null when there is none. Pixels from
  /// the display's lower left corner.
  SceneObject* ObjectAt(Vec2 pixels, int layer) const;

  /// How bright the stage and its figures are: the product of the lights beneath the view.
  float Light() const;

 protected:
  void BuildMesh(Mesh& mesh, Vec2 size, float pixelsPerUnit, float detail) override;
};

/// A factor on the tint of everything in its view that is lit.
class SpaceLight : public Component {
 public:
  void Bind(Binding& bind) override;  ///< "intensity"
  float intensity = 1;
};

/// Layers by the names that the game gives them; -1 for one that nobody knows.
class Layers {
 public:
  static int Named(std::string_view name);
  /// Eight of the thirty-two are in use; "Rift" is the 8th, on which characters are tapped.
  static constexpr int Rift = 8;
  static constexpr int ActionCameraHidden = 9;
};

}  // namespace engine
