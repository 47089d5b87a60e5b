#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "features/worldmap/nodes/BasicNodeVis.h"
#include "ui/lists/ScrollViewContentCell.h"

namespace engine {
class Image;
}

namespace corvane {

/// An entry in the lists of temples, dungeons and hero events: a region with its nodes, or a heading.
class BasicRegionCell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;

  virtual void SetHeader(const std::string& header);
  /// Reports unknown keys and ignores them.
  virtual void SetTemple(const std::string& regionKey);
  void SetDifficultiesLabel(std::string_view textKey);
  const std::string& GetRegionKey() const { return regionKey_; }  ///< empty for headings
  /// Opens the launch screen of a node if the player can enter.
  virtual void PlayMission(std::string_view nodeKey);

 protected:
  /// Shows the region.
  virtual void SetView() = 0;

  engine::Ref<engine::SceneObject> templeCell, nodesContainer, headerCell;
  engine::Ref<engine::Image> templeImage;
  engine::Ref<engine::Text> titleText, statusText, difficultiesLabel, headerText;
  std::vector<engine::Ref<BasicNodeVis>> nodeVisList;  ///< bound by derived classes, which know the type of the nodes
  std::string regionKey_;
  std::shared_ptr<DailyRegion> templeRegion_;  ///< null while it is closed
  bool unlocked_ = false;
};

}  // namespace corvane
