#pragma once

#include "engine/ui/Graphic.h"

namespace engine {

/// Gives the text or image beside it a dark edge, so that it can be read on any ground.
class Outline : public Component, public MeshEffect {
 public:
  void Bind(Binding& bind) override;
  void Change(Mesh& mesh) override;

 private:
  float width_ = 2;
  Color color_{24, 16, 32, 255};
};

}  // namespace engine
