#pragma once

#include <vector>

#include "engine/Prototype.h"

namespace corvane {

/// Shows the current page of a list as a row of dots.
class PageDotController : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  void Init(int max);
  /// A negative `max` keeps the number of dots.
  void SetPage(int n, int max);

 private:
  engine::Prototype<class PageDot> pageDot_;
  std::vector<engine::Ref<PageDot>> dots_;
};

/// A dot. Its picture is only visible for the current page.
class PageDot : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void Set(bool state);

 private:
  engine::Ref<engine::SceneObject> dot_;
};

}  // namespace corvane
