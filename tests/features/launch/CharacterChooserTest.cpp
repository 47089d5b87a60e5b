/*
 * Logs in a player with five heroes and checks which taps on the character chooser are accepted
 * and in which order the heroes are shown. Init hands the chooser its limit, its busy heroes and
 * two callbacks, one that supplies heroes and one that reports each change. Taps go to real cells,
 * which appear only after the driver has run. The sort order is read from the preferences during
 * Init.
 */
#include "features/launch/CharacterChooserScrollViewController.h"

#include "account/Player.h"
#include "battle/units/Character.h"
#include "engine/Templates.h"
#include "engine/files/Preferences.h"
#include "engine/ui/Canvas.h"
#include "ui/Widgets.h"
#include "ui/heroes/CharacterPortraitContainer.h"

namespace corvane {
namespace {

using Chooser = CharacterChooserScrollViewController;

class CharacterChooserTest : public PlayerTest {
 protected:
  CharacterChooserTest() {
    RegisterWidgets();
    engine::Templates::Register<Chooser>("CharacterChooserScrollViewController");
    LoginAccountData login;
    // Heroes 10 to 14 get 1 to 5 stars, so that sorting has something to tell them apart by. Index
    // 4, locked below, is hero 14.
    for (std::uint64_t id = 10; id < 15; ++id) {
      login.heroes.push_back(Hero(id));
      login.heroes.back().stars = static_cast<std::int32_t>(id - 9);
    }
    login.heroes[4].isLocked = true;
    LogIn(std::move(login));
    engine::SceneObject& canvas = engine::SceneObject::Create("canvas");
    canvas.Add<engine::Canvas>();
    engine::SceneObject& object = engine::Templates::Build("CharacterChooserScrollViewController", &canvas);
    object.SetActive(true);
    chooser = object.Get<Chooser>();
  }
  // Starts the chooser with hero 13 busy. Each change is appended to told as a sign and the hero's
  // number, so "+10-10" means selected, then deselected.
  void Init(int maxSelected) {
    chooser->Init({.maxSelected = maxSelected,
                   .optionsContext = "Test",
                   .selectFunc = [this](const auto& hero,
                                        bool selected) { told += (selected ? '+' : '-') + Number(hero->uniqueID); },
                   .listFunc = [this] { return account().getAllHeroes(); },
                   .busyCharacterIDs = {Key(13)}});
  }
  static std::string Number(const QxGukey& id) { return std::to_string(id.c1); }
  /// Taps the cell of a hero. On a busy machine it takes several steps until the cells exist.
  void Tap(std::uint64_t id) {
    for (int i = 0; i < 100; ++i) {
      driver.Step();
      for (auto* cell : chooser->Object().GetInChildren<ScrollViewContentController>()->GetCells())
        if (cell->Object().GetInChildren<CharacterPortraitContainer>()->GetCharacter()->uniqueID == Key(id))
          return cell->OnContentCellSelected();
    }
    FAIL() << id << " is not shown";
  }
  std::string Selected() {
    std::string all;
    for (const QxGukey& id : chooser->SelectedCharacterIDs()) all += Number(id) + ' ';
    return all;
  }
  std::string Shown() {
    std::string all;
    for (const auto& hero : chooser->GetDisplayedCharacters()) all += Number(hero->uniqueID) + ' ';
    return all;
  }

  engine::Ref<Chooser> chooser;
  std::string told;
};

TEST_F(CharacterChooserTest, TapsRespectTheSelectionRules) {
  Init(1);
  Tap(10);
  Tap(11);
  Tap(11);  // one hero must stay selected
  // With a limit of one, tapping 11 replaces 10, and no "-10" is reported for it. The second tap
  // on 11 changes nothing.
  EXPECT_EQ(told, "+10+11");

  Init(2);
  chooser->ClearSelectedCharacters();
  // Emptied after the selection is cleared, so that told holds only what the taps below cause.
  told.clear();
  Tap(10);
  Tap(13);  // busy
  Tap(11);
  Tap(12);  // the list is full
  Tap(10);
  Tap(11);
  // The taps on 13 and 12 leave no trace. With a limit of two, even the last hero can be
  // deselected, unlike above.
  EXPECT_EQ(told, "+10+11-10-11");

  // Setting the selection from code accepts a busy hero, which a tap would refuse.
  chooser->SetSelectedCharacterIDs({Key(13)});
  Tap(13);
  EXPECT_EQ(Selected(), "") << "busy heroes can be deselected";
  Tap(14);
  EXPECT_EQ(Selected(), "14 ") << "locked heroes are not busy by default";
  chooser->ClearSelectedCharacters();
  // The second argument makes locked heroes count as busy, so 14, which could be selected just
  // before, is now refused.
  chooser->SetBusyCharacters({}, true);
  Tap(14);
  EXPECT_EQ(Selected(), "");
  chooser->SetLockDuplicates({account().getHeroByID(Key(10))});
  Tap(11);
  EXPECT_EQ(Selected(), "") << "heroes of the same kind count as busy";
}

TEST_F(CharacterChooserTest, UsesTheStoredSortOrderUnlessItIsBroken) {
  Init(1);
  const std::string usual = Shown();
  // The key is the optionsContext given to Init followed by _characterChooserOptions. The stored
  // value takes effect only at the next Init.
  engine::Preferences::SetString("Test_characterChooserOptions", R"({"sort_style":9,"sort_dir":-1})");
  Init(1);
  EXPECT_EQ(Shown().size(), usual.size());
  EXPECT_NE(Shown(), usual);
  // In turn: not an object, cut-off JSON, a missing sort_dir, and a style that is not a number.
  // Each must lead back to the usual order.
  for (const char* broken : {"[]", "{", R"({"sort_style":1})", R"({"sort_style":"?","sort_dir":-1})"}) {
    engine::Preferences::SetString("Test_characterChooserOptions", broken);
    Init(1);
    EXPECT_EQ(Shown(), usual) << broken;
  }
}

}  // namespace
}  // namespace corvane
