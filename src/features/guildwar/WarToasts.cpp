/*
 * Turns the state of a war into a list of notices and shows them until the player taps them away.
 * ToastsOf gathers defense results, unclaimed banners and server messages, in that order, and
 * gives each notice a closure that sends the matching request. The controller owns the list and
 * its cells only display it. A tap runs the closure, removes the notice locally and rebuilds the
 * list without waiting for the response.
 */
#include "features/guildwar/WarToasts.h"

#include "account/ClientAccountData.h"
#include "assets/SpriteLoaderManager.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "features/guildwar/WarData.h"
#include "foundation/Json.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "foundation/TextTools.h"
#include "net/CommsManager.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/CorvaneDialogPresenter.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

// Also the fallback for server messages without an icon.
constexpr const char* bannersIcon = "iconGuildWarBanners";

/// Refusals are ignored, since the notice returns with the next state of the war.
template <class Request, class Value>
std::function<void()> Send(Value Request::*field, const Value& value) {
  // The request is filled now and copied into the closure, which therefore keeps no reference to
  // the war. The member pointer lets one function serve requests whose single id field has a
  // different name.
  Request request;
  request.*field = value;
  return [request] {
    CommsManager::Instance().Request(
        request, {.shield = TapShieldType::None}, [](ResponseResult, const auto* response) {
          if (!response) CorvaneDialogPresenter::PresentBasicConnectionErrorDialog("errormessage_serverfailedrespond");
        });
  };
}

// Gives the name of the territory that contains the node, not of the node itself. An unknown node
// gives an empty string.
template <class Data>
std::string PlaceOfNode(const Data& war, std::string_view nodeID) {
  const auto* node = war.getNodeByID(nodeID);
  return node ? war.getNameForTerritory(node->territoryID) : std::string();
}

/// Replaces placeholders such as {territoryid} with the parameters of the notice.
template <class Data>
std::string Filled(const Data& war, const QxGuildWar_ToastMessage& toast) {
  std::string text = Localized(toast.localizationKey);
  if (toast.JsonParams.empty()) return text;
  for (const auto& [key, parameter] : JsonObject::Parse(toast.JsonParams)) {
    // Keys match in any case, but placeholders in the text must be lower case: the key "NodeID"
    // fills {nodeid}.
    const std::string name = LowerCase(key);
    auto value = parameter.template ToOr<std::string>("");
    // These two parameters arrive as ids and are replaced by names; other values are inserted as
    // they are.
    if (name == "nodeid") value = PlaceOfNode(war, value);
    if (name == "territoryid") value = war.getNameForTerritory(value);
    text = ReplaceAll(std::move(text), '{' + name + '}', value);
  }
  return text;
}

// Sums the local player's share over all nodes: 3 banners at one node and 4 at another give 7, so
// a territory needs just one notice.
template <class Territory>
std::int32_t BannersToClaim(const Territory& territory) {
  std::int32_t banners = 0;
  for (const auto& node : territory.nodes)
    for (const QxGuildWar_Node_UnclaimedBanners& unclaimed : node.unclaimedBanners)
      if (unclaimed.playerID == LocalPlayer().KesplayerGukey()) banners += unclaimed.banners;
  return banners;
}

}  // namespace

// Both wars use the same event and message types here; the requests differ and come from War.
template <class War>
std::vector<GuildWarToastMessage> ToastsOf(const typename War::Data& war) {
  std::vector<GuildWarToastMessage> toasts;
  for (const QxGuildWar_DefenseEvent& event : war.events)
    toasts.push_back(
        {event.defenseSuccess ? "iconGuildWarDefenseSuccess" : "iconGuildWarDefenseFail",
         Localized(event.defenseSuccess ? "CW_ToastDefenseSuccess" : "CW_ToastDefenseFailed",
                   {PlaceOfNode(war, event.nodeID)}),
         Send<typename War::ClearDefenseMessageRequest>(&War::ClearDefenseMessageRequest::messageID, event.messageID)});
  // Territories with nothing to claim are skipped. For the others, clearing the notice is what
  // claims the banners.
  for (const auto& territory : war.territories())
    if (const std::int32_t banners = BannersToClaim(territory); banners > 0)
      toasts.push_back(
          {bannersIcon, Localized("CW_ToastScoreMessage", {banners, war.getNameForTerritory(territory.territoryID)}),
           Send<typename War::ClaimPointsRequest>(&War::ClaimPointsRequest::territoryID, territory.territoryID)});
  for (const QxGuildWar_ToastMessage& toast : war.messages)
    Logger::Guard([&] {
      // The text is built before the push, so if parsing the parameters throws, the list is
      // unchanged.
      toasts.push_back(
          {toast.icon.empty() ? bannersIcon : toast.icon, Filled(war, toast),
           Send<typename War::ClearToastMessageRequest>(&War::ClearToastMessageRequest::messageID, toast.messageID)});
    });
  return toasts;
}

// The template is defined in this source file, so each war needs its instantiation here.
template std::vector<GuildWarToastMessage> ToastsOf<FirstWar>(const GuildWarData& war);
template std::vector<GuildWarToastMessage> ToastsOf<SecondWar>(const GuildWar2Data& war);

void GuildWarToastCell::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("messageText", messageText_);
  bind("messageImage", messageImage_);
}

void GuildWarToastCell::configure(const GuildWarToastMessage& message) {
  NullSafeSetText(messageText_, message.text);
  SafeSetSpriteAsync(messageImage_, "guild-war-ui", message.icon);
}

void GuildWarToastScrollViewController::Bind(engine::Binding& bind) {
  bind.List("scrollView", scrollView_).Cells<GuildWarToastCell>(this);
}

void GuildWarToastScrollViewController::refresh(std::vector<GuildWarToastMessage> messages) {
  // Must precede RecreateAllCells, which takes the number of cells from messages_. An empty list
  // hides the scroll view.
  messages_ = std::move(messages);
  SafeSetActive(scrollView_, !messages_.empty());
  scrollView_->RecreateAllCells();
}

void GuildWarToastScrollViewController::ConfigureCellForIndex(GuildWarToastCell& cell, int index) {
  cell.configure(messages_.at(static_cast<std::size_t>(index)));
}

// The closure must run before the erase, which destroys it. The list is then moved into a by-value
// parameter, so refresh can safely assign it back to messages_. Rebuilding the cells renews their
// indexes: after a tap on 1, the former 2 becomes 1.
void GuildWarToastScrollViewController::CellSelected(GuildWarToastCell&, int index) {
  messages_.at(static_cast<std::size_t>(index)).clear();
  messages_.erase(messages_.begin() + index);
  refresh(std::move(messages_));
}

}  // namespace corvane
