#include <gtest/gtest.h>

#include <set>

#include "battle/flow/MissionXML.h"
#include "battle/units/CharacterXML.h"
#include "content/GameContent.h"
#include "foundation/TypeName.h"
#include "gamedata/StoredForms.h"

namespace corvane {
namespace {

/// Notes which rules a definition is made of, and which there might have been.
class RuleNotes final : public Fields {
 public:
  std::set<std::string> Unused() const {
    std::set<std::string> unused;
    for (const RuleKinds* family : families_)
      for (const RuleKinds::Row& kind : family->Rows())
        if (!kind.element.empty() && !used_.contains(kind.type) && !IsOnlySeen(kind))
          unused.insert(ClassName(*kind.type));
    return unused;
  }

 private:
  void Value(const FieldName&, bool&) override {}
  void Value(const FieldName&, std::int32_t&) override {}
  void Value(const FieldName&, float&) override {}
  void Value(const FieldName&, std::string&) override {}
  void Value(const FieldName&, std::int32_t&, Members) override {}
  bool Open(const FieldName&, Shape, bool present) override { return present; }
  bool OpenItem(const char*, bool more) override { return more; }
  bool OpenItem(const RuleKinds& family, std::shared_ptr<Rule>& rule) override {
    families_.insert(&family);
    if (rule) used_.insert(&typeid(*rule));
    return rule != nullptr;
  }
  void Close() override {}

  static bool IsOnlySeen(const RuleKinds::Row& kind) {
    return std::dynamic_pointer_cast<FXBaseDataBlock>(kind.make()) != nullptr;
  }

  std::set<const RuleKinds*> families_;
  std::set<const std::type_info*> used_;
};

TEST(RulesTest, TheContentUsesEveryKind) {
  RuleNotes notes;
  const auto read = [&]<class Record>(Record record) { record.Describe(notes); };
  const BundlePtr heroes = GameContent::Open("gamedata_json");
  for (const std::string& name : heroes->Names()) read(FromJson<CharacterXML>(heroes->Read(name).Text(), name));
  const BundlePtr others = GameContent::Open("gamedata_xmldata");
  for (const std::string& name : others->Names()) {
    const AssetData text = others->Read(name);
    if (text.Text().starts_with("<mission>")) read(FromXml<MissionXML>(text.Text(), name));
    if (text.Text().starts_with("<ability>")) read(FromXml<AbilityXML>(text.Text(), name));
  }
  EXPECT_EQ(notes.Unused(), std::set<std::string>());
}

}  // namespace
}  // namespace corvane
