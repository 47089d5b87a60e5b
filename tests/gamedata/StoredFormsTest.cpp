/*
 * Checks that one Describe method per record is enough to read and write it as both JSON and XML.
 * Small rules and records cover the shapes a field can take: plain values, enums, lists, optional
 * parts, nested records and lists of rules of mixed kinds. Full builds a record with awkward
 * values and ExpectFull compares a record read back with it. The remaining tests cover defaults,
 * error messages with their places, unknown parts, deep nesting and randomly damaged text.
 */
#include "gamedata/StoredForms.h"

#include <gtest/gtest.h>

#include <random>

#include "foundation/Errors.h"
#include "support/LogLines.h"

namespace {

using namespace corvane;

enum class Side { Attacker, Target };
constexpr std::pair<Side, std::string_view> sideNames[] = {{Side::Attacker, "attacker"}, {Side::Target, "target"}};
// The parameter only selects the overload for this enum. Returning a reference keeps the array's
// type and with it its length.
constexpr const auto& XmlNames(Side) { return sideNames; }

struct Bonus : Rule {
  float chance = 1;
  // Of two names, the first is used in XML and the second in JSON; a single name serves both.
  void Describe(Fields& f) override { f({"proc", "chance"}, chance); }
};
struct Bonus_OnSide : Bonus {
  Side side = Side::Target;
  std::vector<Side> others;
  void Describe(Fields& f) override {
    // The base must be called here, or 'chance' would be neither read nor written for this kind.
    Bonus::Describe(f);
    f({"target_char", "side"}, side);
    f("others", others);
  }
};
struct Bonus_Nested : Bonus {
  // The optional keeps a list that is absent apart from one that is present but empty.
  std::optional<std::vector<std::shared_ptr<const Bonus>>> inner;
  void Describe(Fields& f) override;
};
// XML picks a kind by its element name and JSON by 'binder_type', which may hold the number or the
// name. Describe of the nested kind needs this list, and the list needs the finished type, so that
// method is defined afterwards.
const Kinds<Bonus> bonusKinds = {Kind<Bonus_OnSide>{"onside", 4}, Kind<Bonus_Nested>{"nested", 7}};
void Bonus_Nested::Describe(Fields& f) {
  Bonus::Describe(f);
  f.List({"inner", "innerBinders"}, inner, bonusKinds);
}

struct Step {
  std::int32_t height = 0;
  bool operator==(const Step&) const = default;
  void Describe(Fields& f) { f("height", height); }
};

struct Skill {
  static constexpr const char* XmlRoot = "skill";
  std::string name = "none";
  bool shown = true;
  bool onlyInXml = true;
  bool onlyInJson = true;
  std::int32_t wait = 1;
  engine::Vec3 offset{1, 1, 1};
  std::vector<std::string> labels;
  Step first;
  std::optional<Step> last;
  std::vector<std::shared_ptr<const Bonus>> bonuses;
  std::optional<std::vector<Step>> steps;

  void Describe(Fields& f) {
    // The angle brackets make this an element of its own in XML, while fields such as 'shown' are
    // attributes.
    f({"<name>", "Name"}, name);
    f("shown", shown);
    f({"shown_xml", ""}, onlyInXml);
    f({"", "ShownJson"}, onlyInJson);
    // The 3 applies when JSON lacks the field. XML without it keeps the member's initial 1, and
    // both cases are checked below.
    f("wait", wait, 3);
    f("offset", offset);
    f("labels", labels);
    f("first", first);
    f("last", last);
    f.List({"bonuses", "BonusBinders"}, bonuses, bonusKinds);
    // Records of a single type need no kind, just a name for the XML element of each item.
    f.List({"steps", "Steps"}, steps, "step");
  }
};

template <class T>
const T& As(const std::shared_ptr<const Bonus>& bonus) {
  // A cast to a reference throws if the rule is of another kind, so a wrong kind fails the test
  // instead of giving a null pointer.
  return dynamic_cast<const T&>(*bonus);
}

Skill Full() {
  auto onSide = std::make_shared<Bonus_OnSide>();
  onSide->chance = 0.1f;
  onSide->side = Side::Attacker;
  onSide->others = {Side::Target, Side::Attacker};
  auto nested = std::make_shared<Bonus_Nested>();
  nested->inner = {{onSide}};
  Skill skill;
  // Quotes, markup signs, a letter outside ASCII and a line break have to survive the escaping of
  // both forms. The leading space in the label ' b' must be kept as well.
  skill.name = "\"5 < 6\" & 'ü'\n";
  skill.shown = false;
  skill.wait = -7;
  skill.offset = {0.5f, -1e-9f, 12345.678f};
  skill.labels = {"a", " b"};
  skill.first = {2};
  skill.last = Step{3};
  // The same rule is used at two depths, so ExpectFull can check both copies in one loop.
  skill.bonuses = {nested, onSide};
  // An empty list that is present must not come back as an absent one.
  skill.steps.emplace();
  return skill;
}

void ExpectFull(const Skill& skill) {
  const Skill full = Full();
  EXPECT_EQ(skill.name, full.name);
  EXPECT_EQ(skill.shown, full.shown);
  EXPECT_EQ(skill.wait, full.wait);
  EXPECT_EQ(skill.offset, full.offset);
  EXPECT_EQ(skill.labels, full.labels);
  EXPECT_EQ(skill.first, full.first);
  EXPECT_EQ(skill.last, full.last);
  EXPECT_EQ(skill.steps, full.steps);
  // The sizes are asserted before the items are accessed, since a missing item could not be read.
  ASSERT_EQ(skill.bonuses.size(), 2u);
  const auto& inner = As<Bonus_Nested>(skill.bonuses[0]).inner;
  ASSERT_TRUE(inner && inner->size() == 1);
  for (const auto& bonus : {inner->front(), skill.bonuses[1]}) {
    EXPECT_EQ(bonus->chance, 0.1f);
    EXPECT_EQ(As<Bonus_OnSide>(bonus).side, Side::Attacker);
    EXPECT_EQ(As<Bonus_OnSide>(bonus).others, (std::vector{Side::Target, Side::Attacker}));
  }
}

TEST(StoredForms, RecordsStayTheSameInJsonAndXml) {
  const std::string json = ToJson(Full()), xml = ToXml(Full());
  ExpectFull(FromJson<Skill>(json, "skill"));
  ExpectFull(FromXml<Skill>(xml, "skill"));
  // Crossing over from one form to the other must give the same text, which also covers fields
  // that ExpectFull does not compare.
  EXPECT_EQ(ToXml(FromJson<Skill>(json, "skill")), xml);
  EXPECT_EQ(ToJson(FromXml<Skill>(xml, "skill")), json);
}

TEST(JsonRecord, MissingFieldsHaveDefaults) {
  // A null counts as a missing field. The first rule gives kind and side as numbers, the second as
  // names, and both mean the same. The empty 'innerBinders' is accepted although this kind does
  // not describe it.
  const Skill skill = FromJson<Skill>(R"({"Name": null, "BonusBinders": [
      {"binder_type": 4, "side": 0, "innerBinders": []}, {"binder_type": "onside", "side": "attacker"}]})",
                                      "skill");
  EXPECT_EQ(skill.name, "none");
  EXPECT_EQ(skill.wait, 3);
  EXPECT_FALSE(skill.last || skill.steps);
  for (const auto& bonus : skill.bonuses) EXPECT_EQ(As<Bonus_OnSide>(bonus).side, Side::Attacker);
}

TEST(StoredForms, ErrorsNameTheFaultAndItsPlace) {
  // Each text is paired with the start of its message, as the end may come from a parser. A wrong
  // attribute value is reported at the name of its element: in the last case 16 characters and a
  // '<' come before it, hence position 18.
  const std::pair<const char*, const char*> cases[] = {
      {"{", "skill: "},
      {R"({"wait": "soon"})", "skill: JSON property 'wait': the text 'soon' cannot be read as an integer."},
      {R"({"names": 1})", "skill: unknown field 'names'."},
      {R"({"Steps": {}})", "skill: 'Steps' is not a list."},
      {R"({"Steps": [{}, 5]})", "skill.Steps: item 1 is not a record."},
      {R"({"Steps": [{}, {"height": 1, "width": 2}]})", "skill.Steps[1]: unknown field 'width'."},
      {R"({"BonusBinders": [{"binder_type": 7, "sides": 1}]})", "skill.BonusBinders[0]: unknown field 'sides'."},
      {R"({"BonusBinders": [{"binder_type": 4, "side": 2}]})", "skill.BonusBinders[0]: 'side' cannot be 2."},
      {R"({"BonusBinders": [{"binder_type": 4, "others": "target,me"}]})", "skill.BonusBinders[0]: 'me' in 'others'"},
      {"", "skill at line 1 pos 1 "},
      {"<skill>\n<name></skill>", "skill at line 2 pos "},
      {"<skills/>", "skill at line 1 pos 1 the document is not a 'skill'."},
      {"<skill>\n  <first height='tall'/></skill>", "skill at line 2 pos 4 'height' cannot be 'tall'."},
      {"<skill shown='yes'/>", "skill at line 1 pos 2 'shown' cannot be 'yes'."},
      {"<skill><bonuses><onside target_char='0'/></bonuses></skill>", "skill at line 1 pos 18 'target_char' cannot be"},
  };
  for (const auto& [text, message] : cases) {
    // Texts that start with a brace are read as JSON and the others, including the empty one, as
    // XML.
    try {
      *text == '{' ? FromJson<Skill>(text, "skill") : FromXml<Skill>(text, "skill");
      ADD_FAILURE() << text;
    } catch (const FormatError& error) {
      EXPECT_TRUE(std::string_view(error.what()).starts_with(message)) << error.what();
    }
  }
}

TEST(XmlRecord, ReportsUnknownElementsAndContinues) {
  const LogLines log;
  // The name joins an entity, a CDATA section and a character reference into one text. The
  // declaration, the document type and the comment are skipped, and spaces around a number are
  // allowed.
  const auto skill = FromXml<Skill>(
      "<?xml version='1.0'?>\n<!DOCTYPE skill [<!ENTITY a 'b'>]>\n"
      "<skill xmlns:a='b' colour='red'><!-- a comment --><name>&lt;<![CDATA[a&b]]>&#33;</name>\n"
      "  <bonuses><other/><onside proc=' 0.5 '/></bonuses><rest><name/></rest>\n"
      "  <steps/><name>again</name></skill>",
      "skill");
  EXPECT_EQ(skill.name, "<a&b!");
  EXPECT_EQ(skill.wait, 1);
  // The element without content gives a list that is present and empty.
  EXPECT_TRUE(skill.steps && skill.steps->empty());
  ASSERT_EQ(skill.bonuses.size(), 1u);
  EXPECT_EQ(skill.bonuses[0]->chance, 0.5f);
  // Unknown parts are logged with their place and reading goes on. The second 'name' counts as
  // unknown and does not overwrite the first, and what is inside 'rest' is skipped along with it.
  for (const char* line : {"got unknown attribute: colour in file skill at line 3 pos 20 ",
                           "got UnknownNode: other in file skill at line 4 pos 13 ",
                           "got UnknownNode: rest in file skill at line 4 pos 53 ",
                           "got UnknownNode: name in file skill at line 5 pos 12 "})
    EXPECT_TRUE(log.Contain(line)) << line << '\n' << log.Text();
  EXPECT_FALSE(log.Contain("xmlns"));
}

// The text is well formed, so only its depth can be the reason to refuse it. Reading it by
// unlimited recursion could exhaust the stack.
TEST(XmlRecord, RefusesEndlessNesting) {
  std::string text = "<skill><bonuses>";
  for (int i = 0; i < 100'000; ++i) text += "<nested><inner>";
  for (int i = 0; i < 100'000; ++i) text += "</inner></nested>";
  EXPECT_THROW(FromXml<Skill>(text + "</bonuses></skill>", "skill"), FormatError);
}

TEST(StoredForms, DamagedTextsAreReadOrRefused) {
  const LogLines log;
  // The fixed seed makes every run damage the texts in the same way.
  std::mt19937 random(1);
  for (const std::string& text : {ToJson(Full()), ToXml(Full())}) {
    for (int i = 0; i < 3000; ++i) {
      // Every fifth text is also cut at a random length, possibly to nothing. The check for an
      // empty text then avoids a remainder by zero.
      std::string spoilt = text.substr(0, i % 5 ? text.size() : random() % text.size());
      // The 17 choices are the 16 characters written here and the closing zero byte of the
      // literal. \xC3 alone is an incomplete UTF-8 sequence.
      for (int n = 0; n < 3 && !spoilt.empty(); ++n)
        spoilt[random() % spoilt.size()] = "<>{}[]\"&;=/ 9a\0\xC3"[random() % 17];
      try {
        // The undamaged text decides the form, because the damage may have replaced the first
        // character. Reading may succeed or throw a FormatError; a different exception fails the
        // test.
        text[0] == '{' ? FromJson<Skill>(spoilt, "skill") : FromXml<Skill>(spoilt, "skill");
      } catch (const FormatError&) {
      }
    }
  }
}

TEST(JsonRecord, SkipsRulesOfAnUnknownKind) {
  const LogLines log;
  const auto skill = FromJson<Skill>(R"({"BonusBinders": [{"binder_type": 9}, {"binder_type": 4}]})", "skill");
  EXPECT_EQ(skill.bonuses.size(), 1u);
  // The log names the rule by its position in the JSON list, and the rule after it is still read.
  EXPECT_TRUE(log.Contain("failed to unbind item binder = 'skill.BonusBinders[0]', binderType = 9"));
}

}  // namespace
