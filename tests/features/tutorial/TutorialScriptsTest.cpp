// Everything that tutorial scripts refer to must exist, or players would be stuck.
#include <set>

#include "app/Screens.h"
#include "content/GameContent.h"
#include "engine/Driver.h"
#include "engine/Templates.h"
#include "engine/templates/Template.h"
#include "features/hud/HudRows.h"
#include "features/tutorial/TutorialCommands.h"
#include "features/tutorial/TutorialGameCommands.h"
#include "foundation/TextTools.h"
#include "foundation/TypeName.h"
#include "gamedata/StoredForms.h"

namespace corvane {
namespace {

using Names = std::set<std::string, std::less<>>;

// Loads every script of the game's real content, so these tests check data rather than code. A
// failure usually means that a script or the thing it names has to be changed.
class TutorialScriptsTest : public testing::Test {
 protected:
  TutorialScriptsTest() {
    const BundlePtr definitions = GameContent::Open("gamedata_xmldata");
    // Scripts are recognised by their prefix and kept under their full names, which are also the
    // names that quests and other scripts use to play them.
    for (const std::string& name : definitions->Names())
      if (name.starts_with("tutorial_")) scripts[name] = FromXml<TutorialXML>(definitions->Read(name).Text(), name);
  }

  // Visits the commands of one type in all scripts. The cast also finds commands of types derived
  // from it, so a visitor for a base type sees those too.
  template <class Command>
  void ForEach(const std::function<void(const Command&, const std::string& script)>& visit) const {
    for (const auto& [name, script] : scripts)
      for (const auto& command : script.commands)
        if (const auto* found = dynamic_cast<const Command*>(command.get())) visit(*found, name);
  }
  // Collects the first column of the answer. Duplicates collapse in the set, and an empty value is
  // kept as an empty name.
  static Names Ask(const char* question) {
    Names names;
    for (SqliteStatement answer = GameContent::Database().Prepare(question); answer.Next();)
      names.emplace(answer.Text(0));
    return names;
  }

  engine::Driver driver{{.offScreen = true}};
  Screens screens{"StyleSheet"};
  std::map<std::string, TutorialXML> scripts;
};

// Takes the names of a node and of everything below it, so parts are found at any depth.
void Collect(const engine::TemplateNode& node, Names& names) {
  names.insert(node.name);
  for (const engine::TemplateNode& child : node.children) Collect(child, names);
}

// First gathers the names of all parts that scripts could meet, then looks up each part that a
// command mentions.
TEST_F(TutorialScriptsTest, EveryPartExistsInATemplate) {
  // Scripts continue on the screens that they wait for, in battles and on the boards.
  Names keys{"Combat"}, names;
  ForEach<TutorialCommand_Wait>([&](const auto& wait, const auto& script) {
    // Screens are checked where they are awaited, and the existing ones also widen the search for
    // parts.
    for (const std::string& key : {wait.panelOpen, wait.panelClose}) {
      EXPECT_TRUE(key.empty() || engine::Templates::Has(key)) << script << ": there is no screen " << key;
      if (!key.empty()) keys.insert(key);
    }
  });
  // A key without a template is skipped here, since it has already been reported above.
  for (const std::string& key : keys)
    if (const auto source = engine::Templates::Find(key)) Collect(source->Root(), names);
  for (const auto& [bundle, board] :
       {std::pair("worldmapbase", "WorldMapBoard3"), {"outpost_prefab", "OutpostPrefab2"}})
    Collect(engine::Template::Parse(board, GameContent::Open(bundle)->Read(board).Text())->Root(), names);
  // The icons of the HUD rows are added by hand, because their names come from the rows.
  for (const HudRow& row : HudRows::All()) names.insert(row.icon);

  const auto expect = [&](std::string_view part, bool exactly, const std::string& script) {
    // Names are sorted, so if any name starts with the part, the first name not below it does.
    // Among "gate", "goal" and "home", the part "go" leads to "goal"; one lookup serves both the
    // exact and the prefix match.
    const auto next = names.lower_bound(part);
    const bool isThere = next != names.end() && (exactly ? *next == part : next->starts_with(part));
    // Cells and rifts are copies named after their templates, such as "StoryNodeCell-5".
    EXPECT_TRUE(part.empty() || isThere || engine::Templates::Find(part.substr(0, part.find('-'))))
        << script << ": there is no part " << part;
  };
  ForEach<TutorialCommand_HighlightUIElement>([&](const auto& shown, const auto& script) {
    // The script's own setting decides whether a prefix is enough, whereas a root element always
    // has to match exactly.
    expect(shown.elementID, bool(shown.exactMatch), script);
    expect(shown.highlightOnlyElementID, bool(shown.exactMatch), script);
    expect(shown.fromRootElement, true, script);
  });
  ForEach<TutorialCommand_HideUIElement>([&](const auto& hidden, const auto& script) {
    for (const std::string& part : hidden.id) expect(part, false, script);
  });
  ForEach<TutorialCommand_ModifyCamera>(
      [&](const auto& flight, const auto& script) { expect(flight.focusObject, true, script); });
}

// Looks up the keys that scripts mention in the game's own tables. Optional texts may be empty,
// but a quest or talk must be named.
TEST_F(TutorialScriptsTest, EveryTextQuestAndScriptExists) {
  const Names texts = Ask("SELECT id FROM localization_default"), quests = Ask("SELECT questKey FROM quest");
  const auto expectText = [&](const std::string& key, const std::string& script) {
    EXPECT_TRUE(key.empty() || texts.contains(key)) << script << ": there is no text " << key;
  };
  ForEach<TutorialCommand_Highlight>([&](const auto& shown, const auto& script) {
    expectText(shown.tooltipTextID, script);
    expectText(shown.buttonTextID, script);
  });
  ForEach<TutorialCommand_ShowTooltip>([&](const auto& shown, const auto& script) {
    expectText(shown.tooltipTextID, script);
    expectText(shown.buttonTextID, script);
  });
  ForEach<TutorialCommand_ShowFakeRewards>([&](const auto& shown, const auto& script) {
    for (const auto& item : shown.items) expectText(item.name, script), expectText(item.title, script);
  });
  ForEach<TutorialCommand_ShowQuestInfo>([&](const auto& shown, const auto& script) {
    EXPECT_TRUE(quests.contains(shown.questID)) << script << ": there is no quest " << shown.questID;
  });
  Names talks;
  // Talks are not in the database but in a table of their own, where the key of each row is the
  // name that scripts use.
  for (const Row row : Table("quest_convos", GameContent::Open("gamedata")->Read("quest_convos").Text()))
    talks.emplace(row.Key());
  ForEach<TutorialCommand_PlayDialogSequence>([&](const auto& talk, const auto& script) {
    EXPECT_TRUE(talks.contains(talk.sequenceID)) << script << ": there is no talk " << talk.sequenceID;
  });

  // Scripts can be started by a quest's activation, by its completion or by another script; the
  // three sources end up in one set.
  Names played = Ask("SELECT tutorialOnActivate FROM quest");
  played.merge(Ask("SELECT tutorialOnComplete FROM quest"));
  ForEach<TutorialCommand_PlayTutorial>([&](const auto& next, const auto&) { played.insert(next.tutorialID); });
  // Checked in both directions: whatever is played must exist, and each script must be played by
  // something. The empty name stands for quests without a tutorial.
  for (const std::string& name : played) EXPECT_TRUE(name.empty() || scripts.contains(name)) << name;
  for (const auto& [name, script] : scripts) EXPECT_TRUE(played.contains(name)) << "nothing plays " << name;
}

TEST_F(TutorialScriptsTest, EveryCommandIsUsedAndJumpsGoForward) {
  std::set<const std::type_info*> used;
  for (const auto& [name, script] : scripts) {
    Names labels;  // further on in the script
    // Walks from the last command to the first, so at each jump the set holds exactly the labels
    // that come after it. A jump back to an earlier label is therefore reported, as the manager
    // would not follow it.
    for (auto command = script.commands.rbegin(); command != script.commands.rend(); ++command) {
      // The first star follows the iterator and the second the command's pointer, which gives the
      // actual type of the command and not its base.
      used.insert(&typeid(**command));
      if (const auto* label = dynamic_cast<const TutorialCommand_Label*>(command->get())) labels.insert(label->label);
      const auto* jump = dynamic_cast<const TutorialCommand_Jump*>(command->get());
      // The message reads the jump's label, which is fine because it is only put together when the
      // check fails, and that requires a jump.
      EXPECT_TRUE(!jump || labels.contains(jump->label)) << name << " jumps to " << jump->label;
    }
  }
  // Goes through all registered kinds, so a newly added command fails here until some script uses
  // it.
  for (const RuleKinds::Row& kind : tutorialCommandKinds.Rows())
    EXPECT_TRUE(used.contains(kind.type)) << "no script uses " << kind.element;
}

}  // namespace
}  // namespace corvane
