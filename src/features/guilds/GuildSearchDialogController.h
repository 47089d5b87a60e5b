#pragma once

#include <optional>
#include <string>
#include <vector>

#include "features/guilds/JoinGuildContentCell.h"
#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/ScreenDialogController.h"

namespace engine {
class InputField;
}

namespace corvane {

enum class ResponseResult : std::int32_t;

/// "GuildSearch": guilds that the server suggests, or those of a name. It closes when the player has found one.
class GuildSearchDialogController : public ScreenDialogController, public ItemsOf<JoinGuildContentCell, QxGuild> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;
  void EndScreen() override;

  /// Without a name it loads suggestions.
  void LoadSearchedGuildsBySearchKey(const std::string& name);
  void LoadSuggestedGuilds() { LoadSearchedGuildsBySearchKey(""); }

 private:
  void Show(JoinGuildContentCell& cell, const QxGuild& guild) override { cell.SetGuild(guild); }
  void ShowStatus(const std::string& key);
  /// What both requests have in common; `kind` is that of their texts.
  template <class Response>
  auto Answered(const std::string& kind);
  void Take(const std::string& kind, bool answered, std::optional<std::vector<QxGuild>> guilds);

  engine::Ref<ScrollViewContentController> scrollView_;
  engine::Ref<engine::Button> searchButton_;
  engine::Ref<engine::InputField> searchInput_;
  engine::Ref<engine::Text> statusText_;
  std::optional<std::string> searched_;  // what the list shows or waits for; none after a failure and when closed
  int query_ = 0;                        // only the newest counts
  bool isOpen_ = false;
};

}  // namespace corvane
