#include "features/chat/XmppManager.h"

#include "features/chat/events.h"
#include "foundation/Clock.h"
#include "foundation/Logger.h"
#include "session/Session.h"

namespace corvane {
namespace {

constexpr double SecondsBetweenAttempts = 5;

}  // namespace

void XmppManager::InitializeConnection(XmppClient::Login login) {
  if (IsInitialized()) return;
  login_ = std::move(login);
  step_ = engine::Driver::Current().OnStep(engine::Phase::Connection, [this] { Step(); });
  OpenConnection();
}

void XmppManager::OpenConnection() {
  lastConnectionAttempt_ = Clock::Seconds();
  availablePresences_.clear();  // a new stream reports all users again
  client_ = std::make_unique<XmppClient>(*login_);
}

void XmppManager::CloseConnection() {
  step_.reset();
  client_.reset();
  login_.reset();
}

void XmppManager::Step() {
  const bool wasActive = IsStreamActive();
  const Watch life = Life();
  client_->Poll([this, life](const XmppStanza& stanza) {
    if (!life.expired() && client_) Logger::Guard([&] { Take(stanza); });
  });
  if (life.expired() || !client_) return;  // a listener may have logged out
  if (IsStreamActive() && !wasActive) return hooks_.onConnected();
  if (client_->GetState() != XmppClient::State::Ended ||
      Clock::Seconds() - lastConnectionAttempt_ <= SecondsBetweenAttempts)
    return;
  // After a login on another device, both would otherwise keep closing each other's connection.
  if (IsInitialized() && Session::Current().LoggedIn()) OpenConnection();
}

void XmppManager::Take(const XmppStanza& stanza) {
  if (stanza.type == XmppStanza::Type::Available) availablePresences_.emplace(XmppStanza::UserOf(stanza.from));
  if (stanza.type == XmppStanza::Type::Unavailable)
    availablePresences_.erase(std::string(XmppStanza::UserOf(stanza.from)));
  if (stanza.kind == XmppStanza::Kind::Message && stanza.type == XmppStanza::Type::Error)
    Logger::Warning("ChatError: " + stanza.errorCondition, Logger::LocalAndRemote,
                    {{"errorMessage", stanza.errorText}});
  hooks_.onStanza(stanza);
}

}  // namespace corvane
