#pragma once

#include "engine/scene/SceneObject.h"
#include "engine/space/SpacePainter.h"

namespace engine {

class SpaceGraphic;

/// Draws the objects below its own object into its rectangle, as seen by the foremost camera among them. A battle has a
/// view that fills the display; dialogs have small ones for single figures.
/// ```
/// { "name": "space", "place": { "anchors": "stretch" }, "components": { "SpaceView": {} }, "children": [
///   { "name": "eye", "tag": "MainCamera", "components": { "Spot": { "y": 1.2, "z": -6 }, "Camera": {} } },
///   { "name": "hero", "components": { "Spot": { "whole": true }, "Puppet": { "rig": "knight/knight_fire" } } } ] }
/// ```
/// Closer objects are drawn later. Everything below a `whole` spot has the depth of that spot. The view is drawn in
/// every step, because something always moves.
class SpaceView : public Graphic {
 public:
  void OnLateStep() override { Rebuild(); }
  bool OwnsChildren() const override { return true; }
  void Enter(Surroundings& surroundings, Rect pixels) const override;

  /// Returns the view that contains the object, or null.
  static SpaceView* Of(const SceneObject& object) { return object.GetInParents<SpaceView>(); }

  /// Returns the active camera, or null.
  Camera* ShownCamera() const { return Camera::Foremost(Object()); }
  /// Returns the object with the foremost figure on this layer at a position, or null. Pixels start at the display's
  /// lower left corner.
  SceneObject* ObjectAt(Vec2 pixels, int layer) const;

 protected:
  void BuildMesh(Mesh& mesh, Vec2 size, float pixelsPerUnit, float detail) override;

 private:
  struct Item;
  struct Walk;
  std::vector<Item> Sorted(const Projection& look, std::uint32_t layers) const;
};

/// Multiplies the tint of everything in its view that is `lit`, that is, the stage and its figures.
class SpaceLight : public Component {
 public:
  void Bind(Binding& bind) override;  ///< "intensity"
  float intensity = 1;
};

}  // namespace engine
