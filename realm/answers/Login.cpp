#include "protocol/login.h"

#include "protocol/systemmessage.h"
#include "realm/Ports.h"
#include "realm/answers/Answers.h"
#include "realm/chat/Talk.h"
#include "realm/game/GameServer.h"
#include "realm/game/Seasons.h"

namespace corvane::realm {
namespace {

/// Checks "0|platform|fingerprint of the schema|build number".
bool SpeaksOurProtocol(std::string_view connectData) {
  const std::string wanted = "|" + std::string(MessageRegistry::VersionFingerprint()) + "|";
  return connectData.starts_with("0|") && connectData.find(wanted) != std::string_view::npos;
}

QxSystemMessage_UpdateMessage InAllLanguages(const Announcement& announcement) {
  QxSystemMessage_UpdateMessage message;
  for (const auto& [locale, text] : {std::pair("en_us", announcement.english), std::pair("de", announcement.german)}) {
    QxTextProperty& translated = message.localizedSystemMessages.emplace_back();
    translated.key = locale;
    translated.value = text;
  }
  return message;
}

}  // namespace

void TellAnnouncement(const Players& players) {
  for (const auto& [device, player] : players) player->Push(InAllLanguages(players.announcement));
}

void AnswerLogin(GameServer& server) {
  server.On<QxLogin_ConnectMessage>([address = server.Address()](const QxLogin_ConnectMessage& ask) {
    QxLogin_ConnectStatusResponse answer;
    if (!SpeaksOurProtocol(ask.connectData)) {
      answer.statusCode = QxLogin_LoginStatus::STATUS_LOGIN_FAILED_INCOMPATIBLE_VERSION;
      answer.statusString = "unsupported_client_version";
      return answer;
    }
    answer.statusCode = QxLogin_LoginStatus::STATUS_LOGIN_CONNECT_SUCCEEDED;
    answer.serverRegion = "loopback";
    answer.serverHost = address;
    answer.serverTcpPort = GamePort;
    answer.serverUdpPort = GamePort;
    return answer;
  });

  server.On<QxLogin_LoginPlayerRequest>([&players = server.GetPlayers()](const QxLogin_LoginPlayerRequest& ask) {
    QxLogin_LoginPlayerResponse answer;
    const auto player = players.Find(ask.userName);
    if (!player || player->accessToken.empty() || player->accessToken != ask.accessToken) {
      answer.failReasonStr = "error_authentication";
      return answer;
    }
    player->BeginSession(ask.clientInfo);
    if (Tongue& tongue = player->Of<Tongue>(); !tongue.isOfGame)
      tongue.isGerman = !ask.clientInfo.empty() && ask.clientInfo.front().systemLanguage == "German";
    LetInhabitantsPlay(players);  // friends have not been away just because this player was
    answer.serverRegion = "loopback";
    return answer;
  });
  // The client only listens for announcements after this answer.
  server.On<QxLogin_ClientReadyRequest>([&players = server.GetPlayers()](const auto&, Player& player) {
    player.After(1, [&players](Player& later) { later.Push(InAllLanguages(players.announcement)); });
    return QxLogin_ClientReadyResponse();
  });
}

}  // namespace corvane::realm
