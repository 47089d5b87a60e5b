#pragma once

#include "engine/scene/SceneObject.h"
#include "engine/space/SpacePainter.h"

namespace engine {

class SpaceGraphic;

/// Paints the space beneath its own object into its rectangle, as the foremost camera there sees it. A battle's lies on
/// a canvas behind the screens; a smaller one shows a single figure in a dialog.
/// ```
/// { "name": "space", "place": { "anchors": "stretch" }, "components": { "SpaceView": {} }, "children": [
///   { "name": "eye", "tag": "MainCamera", "components": { "Spot": { "y": 1.2, "z": -6 }, "Camera": {} } },
///   { "name": "hero", "components": { "Spot": { "whole": true }, "Puppet": { "rig": "knight/knight_fire" } } } ] }
/// ```
/// What stands nearer is painted later. A spot that is `whole` counts as one, at its own depth. It paints in every
/// step: something in a space always moves.
class SpaceView : public Graphic {
 public:
  void OnLateStep() override { Rebuild(); }
  bool OwnsChildren() const override { return true; }
  void Enter(Surroundings& surroundings, Rect pixels) const override;

  /// The one around an object that stands in space; null elsewhere.
  static SpaceView* Of(const SceneObject& object) { return object.GetInParents<SpaceView>(); }

  /// The camera that is shown; null when there is none.
  Camera* ShownCamera() const { return Camera::Foremost(Object()); }
  /// The object that carries the foremost figure there, among those on the layer; null when there is none. Pixels from
  /// the display's lower left corner.
  SceneObject* ObjectAt(Vec2 pixels, int layer) const;

 protected:
  void BuildMesh(Mesh& mesh, Vec2 size, float pixelsPerUnit, float detail) override;

 private:
  struct Item;
  struct Walk;
  std::vector<Item> Sorted(const Projection& look, std::uint32_t layers) const;
};

/// A factor on the tint of everything in its view that is lit: the stage and its figures.
class SpaceLight : public Component {
 public:
  void Bind(Binding& bind) override;  ///< "intensity"
  float intensity = 1;
};

}  // namespace engine
