/*
 * Provides the developer menu entries that send cheat codes for raids. An entry made by Cheat
 * sends its code and shows its message at once, without waiting for the server. The optional
 * hotkeys use the same Send function but show no dialog when pressed.
 */
#include "debug/DebugManager.h"
#include "engine/Driver.h"
#include "engine/input/Input.h"
#include "foundation/Random.h"
#include "protocol/corvaneraids.h"

namespace corvane {
namespace {

constexpr const char* title = "cR Cheats";

/// The server reports the changes in its usual messages.
void Send(const char* code) {
  QxCorvaneRaid_CheatRequest request;
  request.cheatCode = code;
  CommsManager::Instance().SendServerMessage(std::move(request));
}

// The message is a function called at each use, so that texts with a random sound can differ every
// time. The code is kept as a pointer and must outlive the entry, as string literals do.
DebugOption Cheat(const char* name, const char* code, std::function<std::string()> message) {
  return {name, [code, message = std::move(message)](const std::string&) {
            Send(code);
            DebugManager::Show(title, message());
          }};
}
// Wraps a fixed text in a function, so that both kinds of entries share the overload above.
DebugOption Cheat(const char* name, const char* code, const char* message) {
  return Cheat(name, code, [message] { return std::string(message); });
}

template <std::size_t N>
std::string Sound(const char* const (&sounds)[N]) {
  // N comes from the length of the list. The upper bound is N - 1, the last valid index: 8 for the
  // nine sounds of Punch.
  return std::string("\n*") + sounds[Random::Between(0, static_cast<std::int64_t>(N) - 1)] + '*';
}

std::string Punch() {
  return "Forget heroes. You take the initiative and punch the boss in the head for 25% of his max hp." +
         Sound({"OW!", "KAPOW", "BOOM", "SMACK", "POP", "POOF", "SNAP", "CRACKLE", "KAPLOOEY"});
}
std::string CallNames() {
  return "Forget heroes. You call the boss a mean name and deal 1% of his max hp." +
         Sound({"boop", "bop", "plip", "pip", "scratch", "tap"});
}

/// Active until the program ends.
void EnableHotkeys(const std::string&) {
  using engine::Key;
  // Static, because the handler must stay registered after this function returns. Choosing the
  // option again assigns a new hold to the same variable instead of keeping a second one.
  static engine::StepHold keys;
  keys = engine::Driver::Current().OnStep(engine::Phase::Update, [] {
    constexpr std::pair<Key, const char*> codes[] = {
        {Key::F2, "trash_all_bounties"}, {Key::F3, "near_kill_boss"}, {Key::F4, "reset_all_raids"}};
    // The keys are checked independently, so two pressed in the same update send both codes.
    for (const auto& [key, code] : codes)
      if (engine::Input::Current().WentDown(key)) Send(code);
  });
  DebugManager::Show(title, "Enabled:\n\tF2: Trash All Bounties\n\tF3: Near Kill Boss\n\tF4: ResetAll");
}

}  // namespace

std::vector<DebugOption> DebugManager::MakeCorvaneRaidOptions() {
  return {
      {"Enable Hotkey Cheats", EnableHotkeys},
      Cheat("Maim Boss", "near_kill_boss", "Current Boss brought down to his knees\nFINISH HIM..!"),
      Cheat("Reset Current Raid", "reset_raid", "Current Boss took a nap and has restored to 100% hp!"),
      Cheat("Reset All Corvane Progress", "reset_all_raids", "Back to square one for your corvane."),
      Cheat("25% Damage to Boss", "big_damage", Punch),
      Cheat("1% Damage to Boss", "small_damage", CallNames),
      Cheat("Free Bounty Cores", "free_cores", "100 of each core for free, for you."),
      Cheat("Reset Killed Bosses", "reset_killed_bosses", "Reset all of your boss-kill rewards."),
      Cheat("Trash all bounties/tasks", "trash_all_bounties",
            "*You take all your raid bounties and tasks and put them in the compost bin for the worms*"),
  };
}

}  // namespace corvane
