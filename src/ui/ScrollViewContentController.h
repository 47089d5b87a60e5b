#pragma once

#include <functional>
#include <typeinfo>

#include "engine/Binding.h"
#include "engine/scene/Component.h"

namespace corvane {

class ScrollViewContentController;

/// Base of the cells of a list.
class ScrollViewContentCell : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  virtual void OnContentCellSelected();
  ScrollViewContentController* Controller() const { return controller_.Get(); }

 private:
  friend class ScrollViewContentController;
  engine::Ref<ScrollViewContentController> controller_;
};

/// Who fills a list.
class IScrollViewContentControllerDataSource {
 public:
  virtual ~IScrollViewContentControllerDataSource() = default;
  virtual int NumberOfCellsInTable() = 0;
  virtual void ConfigureCellForIndex(ScrollViewContentCell& cell, int index) = 0;
  virtual void CellSelected(ScrollViewContentCell&, int) {}
  /// Lists that page: the page now shown. Cells are filled with their index within the page.
  virtual void PageUpdated(int) {}
};

}  // namespace corvane
