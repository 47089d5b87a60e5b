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

enum class TapShieldType : std::int32_t;

/// "GuildSearch": suggested guilds, or a search by name. Closes when the player has joined one.
class GuildSearchDialogController : public ScreenDialogController, public ItemsOf<JoinGuildContentCell, QxGuild> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;
  void EndScreen() override;

  /// An empty name loads suggestions.
  void LoadSearchedGuildsBySearchKey(const std::string& name);
  void LoadSuggestedGuilds() { LoadSearchedGuildsBySearchKey(""); }

 private:
  void Show(JoinGuildContentCell& cell, const QxGuild& guild) override { cell.SetGuild(guild); }
  void ShowStatus(const std::string& key);
  /// `kind` selects the texts.
  template <class Request>
  engine::Routine Load(Request request, std::string kind, TapShieldType shield);
  /// Tells players whose level is too low for guilds when they open.
  engine::Routine Leave();
  void Take(const std::string& kind, bool answered, std::optional<std::vector<QxGuild>> guilds);

  engine::Ref<ScrollViewContentController> scrollView_;
  engine::Ref<engine::Button> searchButton_;
  engine::Ref<engine::InputField> searchInput_;
  engine::Ref<engine::Text> statusText_;
  int query_ = 0;  // to ignore the results of older searches
  bool isOpen_ = false;
};

}  // namespace corvane
