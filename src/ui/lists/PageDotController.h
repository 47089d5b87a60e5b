#pragma once

#include <vector>

#include "engine/Prototype.h"

namespace corvane {

/// Which page of a list shows, as a row of dots.
class PageDotController : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  void Init(int max);
  /// A `max` below 0 leaves the number of dots as it is.
  void SetPage(int n, int max);

 private:
  engine::Prototype<class PageDot> pageDot_;
  std::vector<engine::Ref<PageDot>> dots_;
};

/// One of them; its picture shows while its page does.
class PageDot : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void Set(bool state);

 private:
  engine::Ref<engine::SceneObject> dot_;
};

}  // namespace corvane
