#include "account/ConditionsChecker.h"

#include <map>

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "foundation/Logger.h"
#include "foundation/NumberText.h"
#include "foundation/TextTools.h"

namespace corvane {
namespace {

using Arguments = ConditionsChecker::Arguments;

bool IsAtLeast(std::int32_t level, const Arguments& args) {
  const auto wanted = args.GetInt(0);
  return wanted && level >= *wanted;
}
bool IsAtMost(std::int32_t level, const Arguments& args) {
  const auto wanted = args.GetInt(0);
  return wanted && level <= *wanted;
}

constexpr ConditionsChecker::Condition ofTheAccount[] = {
    {"min_account_level", "MinAccountLevel", 1,
     [](const Arguments& args) { return IsAtLeast(LocalPlayer().AccountLevel(), args); }},
    {"max_account_level", "MaxAccountLevel", 1,
     [](const Arguments& args) { return IsAtMost(LocalPlayer().AccountLevel(), args); }},
    {"min_vip_level", "ValidateMinVIPLevel", 1,
     [](const Arguments& args) { return IsAtLeast(LocalPlayer().AccountVIPLevel(), args); }},
    {"max_vip_level", "ValidateMaxVIPLevel", 1,
     [](const Arguments& args) { return IsAtMost(LocalPlayer().AccountVIPLevel(), args); }},
    {"is_in_corvane", "ValidateIsInCorvane", 0,
     [](const Arguments&) { return LocalPlayer().Get<AccountGuild>().HasGuild(); }},
    {"is_not_in_corvane", "ValidateIsNotInCorvane", 0,
     [](const Arguments&) { return !LocalPlayer().Get<AccountGuild>().HasGuild(); }},
    {"is_in_test_group", "ValidateIsInTestGroup", 1, [](const Arguments& args) {
       return std::ranges::any_of(LocalPlayer().testGroups,
                                  [&](const std::string& group) { return EqualsIgnoringCase(group, args[0]); });
     }}};

using Table = std::map<std::string_view, const ConditionsChecker::Condition*>;

Table& Conditions() {
  static Table table = [] {
    Table its;
    for (const auto& condition : ofTheAccount) its[condition.keyword] = &condition;
    return its;
  }();
  return table;
}

bool Holds(std::string_view item) {
  const auto words = Split(item, ' ');
  if (words.empty()) return true;  // nothing but blanks between two commas
  const auto found = Conditions().find(words[0]);
  if (found == Conditions().end()) {
    Logger::Error("Trying to validate condition that doesn't exist", Logger::LocalAndRemote,
                  {{"condition", std::string(words[0])}, {"full condition", std::string(item)}});
    return false;
  }
  const ConditionsChecker::Condition& condition = *found->second;
  const Arguments args{condition.name, {words.begin() + 1, words.end()}};
  if (args.words.size() == condition.argumentCount) return condition.holds(args);
  Logger::Error("Validating condition argument count mismatch", Logger::LocalAndRemote,
                {{"condition", std::string(condition.name)},
                 {"argsGiven", std::to_string(args.words.size())},
                 {"argsExpected", std::to_string(condition.argumentCount)}});
  return false;
}

}  // namespace

bool ConditionsChecker::HasMetAllConditions(std::string_view conditionsString) {
  const std::string conditions = LowerCase(conditionsString);
  const auto items = Split(conditions, ',');
  return items.empty() || (Session::Current().HasLocalPlayer() && std::ranges::all_of(items, Holds));
}

void ConditionsChecker::Add(std::span<const Condition> conditions) {
  for (const Condition& condition : conditions) Conditions()[condition.keyword] = &condition;
}

std::optional<std::int32_t> ConditionsChecker::Arguments::GetInt(std::size_t index) const {
  const auto number = ParseInteger<std::int32_t>(words[index]);
  if (!number)
    Logger::Error("Validating condition argument is not an int", Logger::LocalAndRemote,
                  {{"condition", std::string(condition)}, {"argsGiven", std::string(words[index])}});
  return number;
}

}  // namespace corvane
