#pragma once

#include <map>
#include <string>
#include <vector>

#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Button;
class Image;
class Text;
}  // namespace engine

namespace corvane {

class TabButton;
class TabButtonGroup;

class ChooseEmblemContentCell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  /// Greyed out emblems cannot be chosen yet.
  void SetEmblemID(const std::string& emblemID, bool guildEmblem, bool showGreyedOut);
  void SetSelected(bool selected);

 private:
  engine::Ref<engine::Image> emblemImage_, greyedOutEmblemImage_;
  engine::Ref<engine::SceneObject> selectedFrame_, checkmark_, lockImage_;
};

/// "ChooseEmblemDialog": chooses the emblem of a guild or the avatar of a player. Players can choose any hero that they
/// have ever had. The caller sets the type and reads the choice when the dialog is confirmed.
class ChooseEmblemDialogController : public ScreenDialogController, public CellsOf<ChooseEmblemContentCell> {
 public:
  enum class DisplayType : std::int32_t { GuildEmblems, PlayerBaseAvatars, PlayerAscendedAvatars };

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  void setFilter(DisplayType kind);
  void setDefault(const std::string& emblemID) { setPreviewImage(emblemID); }
  const std::string& GetChosenEmblemID() const { return chosenEmblemID_; }

 private:
  int NumberOfCellsInTable() override;
  void ConfigureCellForIndex(ChooseEmblemContentCell& cell, int index) override;
  void CellSelected(ChooseEmblemContentCell& cell, int index) override;

  bool ShowsGuilds() const { return emblemDisplayType_ == DisplayType::GuildEmblems; }
  const std::vector<std::string>& Shown() const;
  void MakeGuildEmblems();
  void MakePlayerEmblems();
  void changeStarTabChanged(const TabButton& tab);
  void OnAscendedBaseButtonPressed();
  void RecreateCells();
  void setPreviewImage(const std::string& emblemID);
  /// Adds heroes of old accounts that are missing in the collection. Runs once per device.
  void RefreshEmblems();

  engine::Ref<ScrollViewContentController> scrollView_;
  engine::Ref<engine::Image> emblemImage_;
  engine::Ref<TabButtonGroup> tabGroup_;
  engine::Ref<engine::Text> TitleText_, BaseAscendedToggleButtonText_, NoItemsText_;
  engine::Ref<engine::Button> BaseAscendedToggleButton_;

  DisplayType emblemDisplayType_ = DisplayType::GuildEmblems;
  std::vector<std::string> guildEmblemIDs_;
  std::map<int, std::vector<std::string>> starRatedEmblemIDs_;
  int selectedStarTab_ = 1;
  std::string chosenEmblemID_;
};

}  // namespace corvane
