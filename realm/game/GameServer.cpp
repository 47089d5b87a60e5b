#include "realm/game/GameServer.h"

#include <algorithm>

#include "engine/StopAwaiting.h"
#include "foundation/Clock.h"
#include "foundation/Logger.h"
#include "foundation/Numbers.h"
#include "protocol/MessageClass.h"
#include "protocol/login.h"
#include "protocol/mission.h"
#include "realm/web/Loop.h"

namespace corvane::realm {
namespace {

std::vector<std::uint8_t> Frame(const QxNetMessageBase& message) {
  std::vector<std::uint8_t> frame;
  WriteFrame(message, frame);
  return frame;
}

/// Returns an empty answer of the class in the schema, or null if the request has no answer.
std::unique_ptr<QxServerResponse> EmptyAnswer(const QxNetMessageBase& request, std::string reason = {}) {
  const MessageClass* answer = request.GetClass().answer;
  if (!answer) return nullptr;
  std::unique_ptr<QxServerResponse> response(dynamic_cast<QxServerResponse*>(answer->make().release()));
  if (auto* results = dynamic_cast<QxMission_MissionResultsResponse*>(response.get());
      results && reason == "TicketProcessing")
    results->failReasonCode = QxMission_FailReasonCode::TicketProcessing;
  response->failReasonStr = std::move(reason);
  return response;
}

/// The offset from the device's clock. A world that was ahead of the clock stays ahead.
struct MovedTime {
  std::int32_t seconds = 0;
};

/// Returns true if the client would take an empty answer for real data. Empty lists are harmless.
bool HoldsMoreThanLists(const MessageClass& answer) { return !std::ranges::all_of(answer.fields, &MessageField::list); }

}  // namespace

GameServer::GameServer(Loop& loop, Players& players, const std::string& address, std::uint16_t port)
    : loop_(loop),
      players_(players),
      address_(address),
      tcp_(loop, address, port, [this](const auto& link, const auto& message) { Receive(link, message); }),
      enet_(loop, address, port, [this](const auto& link, const auto& message) { Receive(link, message); }) {
  SetTimeOffset(players.Of<MovedTime>().seconds);
}

void GameServer::Open() {
  tcp_.Open();
  enet_.Open();
}

void GameServer::Receive(const std::shared_ptr<Link>& link, const QxNetMessageBase& message) {
  const auto* request = dynamic_cast<const QxServerRequest*>(&message);
  const std::optional<Fault> fault = request ? TakeFault(message) : std::nullopt;
  const auto hit = [&](Fault::Kind kind) { return fault && fault->kind == kind; };
  if (hit(Fault::Kind::Drop)) return engine::StopAwaiting();
  const bool parts = hit(Fault::Kind::HangUp) && fault->reason == "answered";
  if (hit(Fault::Kind::HangUp) && !parts) {
    if (fault->reason == "done") {  // the client notices after it has reconnected
      if (link->player) link->player->link_.reset();
      Handle(link, message);
    }
    return link->HangUp();
  }
  if (hit(Fault::Kind::Push)) link->Send(Frame(*fault->push->make()));

  const Response answer = hit(Fault::Kind::Refuse) ? EmptyAnswer(message, fault->reason) : Handle(link, message);
  if (!request || !answer) return;
  answer->requestId = request->requestId;
  answer->success = answer->failReasonStr.empty();
  std::vector<std::uint8_t> frame = Frame(*answer);
  if (hit(Fault::Kind::Twice)) link->Send(frame);
  // These bytes announce texts that are too long, so that the body cannot be read.
  if (hit(Fault::Kind::Garble)) std::fill(frame.end() - answer->GetBinarySize(), frame.end(), 0xFF);
  if (hit(Fault::Kind::Garble) || hit(Fault::Kind::Delay)) engine::StopAwaiting();
  if (!hit(Fault::Kind::Delay)) {
    link->Send(frame);
    return parts ? link->HangUp() : void();
  }
  loop_.After(fault->seconds, [weak = std::weak_ptr(link), frame = std::move(frame)] {
    if (const auto late = weak.lock()) late->Send(frame);
  });
}

std::optional<Fault> GameServer::TakeFault(const QxNetMessageBase& request) {
  const auto fault = std::find_if(faults_.begin(), faults_.end(),
                                  [&](const Fault& f) { return !f.request || f.request == &request.GetClass(); });
  if (fault == faults_.end()) return std::nullopt;
  const Fault taken = *fault;
  if (fault->times != Fault::Always && --fault->times == 0) faults_.erase(fault);
  return taken;
}

GameServer::Response GameServer::Handle(const std::shared_ptr<Link>& link, const QxNetMessageBase& message) {
  const auto* connect = dynamic_cast<const QxLogin_ConnectMessage*>(&message);
  if (!link->introduced && !connect) {
    Logger::Warning("Disconnected a client without a valid connect message.");
    link->HangUp();
    return nullptr;
  }
  const auto handler = handlers_.find(message.TypeId());
  if (handler != handlers_.end() && handler->second.beforeLogin) {
    Response answer = handler->second.answer(message, nullptr);
    const auto* status = dynamic_cast<const QxLogin_ConnectStatusResponse*>(answer.get());
    if (status) link->introduced = status->statusCode == QxLogin_LoginStatus::STATUS_LOGIN_CONNECT_SUCCEEDED;
    const auto* login = dynamic_cast<const QxLogin_LoginPlayerRequest*>(&message);
    if (login && answer->failReasonStr.empty()) LogIn(link, QxGukey(login->userName));
    return answer;
  }
  if (!link->player) return EmptyAnswer(message, "notLoggedIn");
  Response answer = Ask(*link->player, message);
  if (onAsked) onAsked(message.GetClass(), *link->player);
  return answer;
}

GameServer::Response GameServer::Ask(Player& player, const QxNetMessageBase& request) {
  const auto handler = handlers_.find(request.TypeId());
  if (handler == handlers_.end()) {
    const MessageClass* answer = request.GetClass().answer;
    return EmptyAnswer(request, answer && HoldsMoreThanLists(*answer) ? "label_error" : "");
  }
  try {
    return handler->second.answer(request, &player);
  } catch (const Refusal& refusal) {
    return EmptyAnswer(request, refusal.what());
  } catch (const std::exception& error) {
    Logger::Exception(error, "The realm failed to handle " + std::string(request.QualifiedName()) + ".");
    return EmptyAnswer(request, "serverError");
  }
}

void GameServer::LogIn(const std::shared_ptr<Link>& link, const QxGukey& id) {
  link->player = players_.Find(id);
  const auto before = link->player->link_.lock();
  link->player->link_ = link;
  if (!before || before == link) return;
  QxLogin_ConnectStatusMessage elsewhere;
  elsewhere.statusCode = QxLogin_LoginStatus::STATUS_LOGGED_OUT_CONNECTED_ELSEWHERE;
  elsewhere.statusString = "connectedElsewhere";
  before->Send(Frame(elsewhere));
  before->HangUp();
}

void GameServer::Push(const QxNetMessageBase& message) { PushBytes(Frame(message)); }

void GameServer::PushBytes(std::span<const std::uint8_t> bytes) {
  for (const auto& [device, player] : players_)
    if (const auto link = player->link_.lock()) link->Send(bytes);
}

void GameServer::MoveTime(std::int32_t offsetSeconds) {
  const double ahead = static_cast<double>(offsetSeconds) - TimeOffset();
  SetTimeOffset(players_.Of<MovedTime>().seconds = offsetSeconds);
  if (ahead > 0) loop_.Hurry(ahead);
}

void GameServer::GoOnFrom(DateTime clock) {
  const DateTime now = Clock::UtcNow();
  if (now >= clock) return;
  std::int32_t& offset = players_.Of<MovedTime>().seconds;
  SetTimeOffset(offset = TruncateToInt32(offset + (clock - now).TotalSeconds()));
}

void GameServer::HangUp() {
  tcp_.HangUp();
  enet_.HangUp();
}

}  // namespace corvane::realm
