#pragma once

#include <memory>
#include <string>
#include <vector>

#include "features/heroes/CharacterSummaryDialog.h"
#include "gamedata/ElementType.h"
#include "ui/lists/ScrollViewContentController.h"

namespace engine {
class Button;
class Image;
class Text;
}  // namespace engine

namespace corvane {

class StarWidget;

/// A kind of hero, dimmed if the player has never had it.
class HeroCollectionContentCell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void Show(const HeroData& kind, bool collected, bool ascended);

 private:
  engine::Ref<engine::Image> heroImage_;
  engine::Ref<StarWidget> starWidget_;
  engine::Ref<engine::SceneObject> comingSoonContainer_;
  engine::Color disabledColor_;
};

/// "HeroCollection": all kinds of heroes, with a tab for each element.
class HeroCollectionDialogController : public ScreenDialogController, public CellsOf<HeroCollectionContentCell> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;

 private:
  void SetTab();
  void ToggleShowAscended();
  bool IsCollected(const HeroData& kind) const;
  int NumberOfCellsInTable() override { return static_cast<int>(templates_.size()); }
  void ConfigureCellForIndex(HeroCollectionContentCell& cell, int index) override;
  void CellSelected(HeroCollectionContentCell& cell, int index) override;

  std::vector<const HeroData*> templates_;
  bool showAscended_ = false;

  engine::Ref<TabButtonGroup> tabGroup_;
  engine::Ref<engine::Text> heroCountText_;
  engine::Ref<ScrollViewContentController> scrollView_;
  engine::Ref<engine::Button> showAscendedButton_;
};

/// "AllStarCollection": the heroes of some groups, with tabs by stars. Opened by events.
class AllstarHeroCollectionDialogController : public ScreenDialogController, public CellsOf<HeroCollectionContentCell> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  /// Adds the heroes of these groups. `groupIds` is comma-separated.
  void SetHeroGroup(const std::string& groupIds);

 private:
  using Heroes = std::vector<std::shared_ptr<Character>>;
  void SetTab();
  int NumberOfCellsInTable() override { return static_cast<int>(characters_.size()); }
  void ConfigureCellForIndex(HeroCollectionContentCell& cell, int index) override;
  void CellSelected(HeroCollectionContentCell& cell, int index) override;

  Heroes characters_, allEventCharacters_;

  engine::Ref<TabButtonGroup> tabGroup_;
  engine::Ref<ScrollViewContentController> scrollView_;
};

/// "HeroCollectionHeroInfo": details of a kind of hero at level 1 or at its maximum, with buttons to the next kinds.
class HeroCollectionCharacterSummaryDialog : public CharacterSummaryDialog, public IHeroCollectionInfo {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  void SetCharacterFromTemplate(const HeroData& kind, bool showAscended, bool showMax) override;

 private:
  void ShowIndex(int index, bool showAscended, bool showMax);
  void ShowElements(const HeroData& kind);
  void OnElementSelected();

  std::vector<const HeroData*> templates_;  // all kinds of this element
  int index_ = -1;
  bool showAscended_ = false;
  bool showMax_ = false;

  engine::Ref<TabButtonGroup> tabGroup_;  // elements in which the hero's family exists
  engine::Ref<engine::Button> leftButton_, rightButton_, showAscendedButton_, showMaxButton_;
};

}  // namespace corvane
