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
  /// Greyed out, it cannot be chosen yet.
  void SetEmblemID(const std::string& emblemID, bool guildEmblem, bool showGreyedOut);
  void SetSelected(bool selected);

 private:
  engine::Ref<engine::Image> emblemImage_, greyedOutEmblemImage_;
  engine::Ref<engine::SceneObject> selectedFrame_, checkmark_, lockImage_;
};

/// "ChooseEmblemDialog": the flag of a guild, or the portrait that others see of a player, who may show every hero that
/// was ever theirs. Who opens it says what for, and asks for the choice when it is confirmed.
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
  /// Old accounts have had heroes that no collection ever counted: once a device asks for them.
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
