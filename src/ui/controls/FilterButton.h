#pragma once

#include "engine/Binding.h"

namespace corvane {

/// Base of buttons that switch a filter of a list.
class AbstractFilterButton : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnEnabled() override;
  void OnStarted() override;

  bool Active() const { return active_; }
  /// Changes the state and the look without calling a hook.
  void SetActive(bool active);
  bool AllowsDeactivationOnClick = true;

 protected:
  /// Called last after each tap, and when an active button appears.
  virtual void OnClicked() = 0;
  virtual void OnActivated() = 0;
  virtual void OnDeactivated() = 0;

 private:
  void OnTapped();
  void Apply();
  bool active_ = false;
  bool startActive_ = false;
  bool started_ = false;
};

/// A list that can be filtered by stars.
class IFilterableStarLevelCollection {
 public:
  virtual ~IFilterableStarLevelCollection() = default;
  virtual void EnableStarLevel(int starLevel) = 0;
  virtual void DisableStarLevel(int starLevel) = 0;
};

/// Filters the list named in its template, or the nearest one around it.
class StarLevelFilterButton : public AbstractFilterButton {
 public:
  void Bind(engine::Binding& bind) override;

 protected:
  void OnClicked() override {}
  void OnActivated() override;
  void OnDeactivated() override;

 private:
  IFilterableStarLevelCollection* Target() const;
  engine::Ref<engine::SceneObject> targetInventoryScrollView_;
  std::int32_t starLevel_ = 1;
};

}  // namespace corvane
