#pragma once

#include "engine/ui/Graphic.h"

namespace engine {

/// Gives the text or image on its object a dark edge, so that it is readable on any background.
class Outline : public Component, public MeshEffect {
 public:
  void Bind(Binding& bind) override;
  void Change(Mesh& mesh) override;

 private:
  float width_ = 2;
  Color color_{24, 16, 32, 255};
};

}  // namespace engine
