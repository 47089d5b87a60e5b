#include "net/CommsManager.h"

#include "engine/Driver.h"
#include "engine/device/Device.h"
#include "foundation/Logger.h"
#include "foundation/NumberText.h"
#include "net/Frames.h"
#include "net/InProgressRequests.h"
#include "net/ProtocolBase.h"
#include "net/QxNetMessageDistributor.h"
#include "protocol/MessageClass.h"
#include "protocol/login.h"

namespace corvane {
namespace {

constexpr double ConnectMessageTime = 10;
constexpr const char* UnableToConnect = "Unable to connect to server.";
// The server was reached, but did not accept the connection.
constexpr const char* NoConnectStatus = "errormessage_unabletoconnect";
constexpr double UnawaitedTime = 60;  // seconds for which an id stays reserved if nobody waits for the response

void ReportFailure(const CommsManager::OnServerConnected& report, const std::string& reason,
                   QxLogin_LoginStatus status = QxLogin_LoginStatus::STATUS_LOGIN_FAILED_GENERAL_ERROR) {
  if (report) report(false, status, reason, nullptr);
}

}  // namespace

struct CommsManager::State {
  std::unique_ptr<ProtocolBase> protocol;  // created by the first connection attempt
  std::vector<std::unique_ptr<ProtocolBase>> closing;
  ConnectionStatus status = ConnectionStatus::NotConnected;
  bool allowingAllMessages = false;
  std::optional<engine::OutsideWork> connecting;
  OnServerConnected onServerConnected;  // set until the server accepts or refuses
  std::optional<double> lostAt;         // the time at which a connection from before a sleep counts as lost

  InProgressRequests requests;
  std::vector<std::shared_ptr<void>> lostShields;          // of requests that lost their connection before the answer
  bool hasLostOrder = false;                               // one of these requests is not repeated
  std::vector<std::unique_ptr<QxNetMessageBase>> waiting;  // messages without a response, until the next login
  QxNetMessageDistributor distributor;
  std::optional<std::vector<std::unique_ptr<QxNetMessageBase>>> unheard;  // only set while messages are kept
  std::vector<std::uint8_t> frame;

  std::function<std::shared_ptr<void>(TapShieldType, const QxServerRequest&)> showShield;
  std::function<void()> disconnectedByClient, disconnectedUnexpectedly;
  engine::StepHold connection, update, endOfFrame;

  bool IsOpen() const { return allowingAllMessages && status == ConnectionStatus::Connected; }

  void Write(const QxNetMessageBase& message) {
    if (!protocol) return;
    frame.clear();
    WriteFrame(message, frame);
    protocol->SendBytes(frame);
  }
  void SendRequest(CommsManagerRequest& request) {
    request.sent = true;  // requests that cannot be written end with their timeout
    if (request.message->GetClass().answer) request.awaited.emplace();
    Logger::Guard([&] { Write(*request.message); });
  }
  void Flush() {
    if (protocol) protocol->Flush();
  }

  /// Ends the connection. Returns the callback of the current attempt, which may start a new one.
  OnServerConnected Drop() {
    allowingAllMessages = false;
    unheard.reset();
    lostAt.reset();
    status = ConnectionStatus::NotConnected;
    connecting.reset();
    if (protocol) {
      protocol->Close();
      closing.push_back(std::move(protocol));
    }
    return std::exchange(onServerConnected, nullptr);
  }
};

CommsManager& CommsManager::Instance() {
  if (CommsManager* manager = Services::Find<CommsManager>()) return *manager;
  return Services::Set(std::make_shared<CommsManager>());
}

CommsManager::CommsManager() : state_(std::make_unique<State>()) {
  ProtocolBase::LoadArtificialLatenciesFromPlayerPrefs();
  engine::Driver& driver = engine::Driver::Current();
  state_->connection = driver.OnStep(engine::Phase::Connection, [this] { HandOut(); });
  state_->update = driver.OnStep(engine::Phase::Update, [this] { Tick(); });
  state_->endOfFrame = driver.OnStep(engine::Phase::EndOfFrame, [this] { state_->Flush(); });
}

CommsManager::~CommsManager() = default;

void CommsManager::Start(std::unique_ptr<QxServerRequest> message, const RequestOptions& options,
                         const MessageClass& expected, std::function<void(ResponseResult, QxServerResponse*)> finish) {
  State& state = *state_;
  const auto request = std::make_shared<CommsManagerRequest>(
      CommsManagerRequest{std::move(message), options.timeout, &expected, std::move(finish)});
  request->belongsToLogin = options.belongsToLogin;
  request->isRepeated = options.isRepeated;
  state.requests.Add(request);
  if (options.shield != TapShieldType::None && state.showShield)
    Logger::Guard([&] { request->shield = state.showShield(options.shield, *request->message); });
  if (options.belongsToLogin || state.IsOpen()) state.SendRequest(*request);
}

void CommsManager::Send(std::unique_ptr<QxNetMessageBase> message) {
  State& state = *state_;
  if (!state.IsOpen()) return state.waiting.push_back(std::move(message));
  if (!dynamic_cast<QxServerRequest*>(message.get())) return state.Write(*message);
  const auto request = std::make_shared<CommsManagerRequest>(CommsManagerRequest{
      std::unique_ptr<QxServerRequest>(static_cast<QxServerRequest*>(message.release())), UnawaitedTime});
  state.requests.Add(request);
  state.SendRequest(*request);
}

Subscription CommsManager::Listen(std::uint16_t typeId, std::function<void(const QxNetMessageBase&)> listener,
                                  std::source_location where) {
  return state_->distributor.AddMessageListener(typeId, std::move(listener), where);
}

void CommsManager::ReceiveForwardedServerMessage(const QxNetMessageBase& message) {
  if (!state_->distributor.Distribute(message)) QxNetMessageDistributor::ReportUnheard(message);
}

// --- the connection ---

bool CommsManager::IsConnected() const { return state_->IsOpen(); }
bool CommsManager::CanConnect() const { return !state_->protocol; }

void CommsManager::Connect(const ProtocolOptions& options, OnServerConnected callback) {
  if (!CanConnect()) return Logger::Warning("Connection attempted while a socket was already created.");
  state_->onServerConnected = std::move(callback);
  state_->status = ConnectionStatus::Connecting;
  state_->connecting.emplace();
  state_->protocol = ProtocolBase::Open(options);
}

void CommsManager::Introduce() {
  const engine::Device& device = engine::Device::Current();
  QxLogin_ConnectMessage message;
  message.connectData =
      "0|" + device.clientType + "|" + std::string(MessageRegistry::VersionFingerprint()) + "|" + device.buildNumber;
  Request(std::move(message), {.shield = TapShieldType::None, .timeout = ConnectMessageTime, .belongsToLogin = true},
          [this](ResponseResult result, QxLogin_ConnectStatusResponse* response) {
            if (result == ResponseResult::CANCELLED) return;  // reported by the code that closed the connection
            if (response && response->statusCode == QxLogin_LoginStatus::STATUS_LOGIN_CONNECT_SUCCEEDED) {
              if (const auto report = std::exchange(state_->onServerConnected, nullptr))
                report(true, response->statusCode, "", response);
              return;
            }
            const auto report = state_->Drop();
            if (response)
              ReportFailure(report, response->statusString, response->statusCode);
            else
              ReportFailure(report, NoConnectStatus);
          });
}

void CommsManager::Disconnect(bool reconnect) {
  const char* reason = state_->status == ConnectionStatus::Connected ? NoConnectStatus : UnableToConnect;
  const auto report = state_->Drop();
  for (const auto& request : state_->requests.All()) {
    if (!request->sent || request->belongsToLogin || !request->shield) continue;
    state_->lostShields.push_back(request->shield);
    state_->hasLostOrder |= !request->isRepeated;
  }
  state_->requests.CancelSent();
  if (!reconnect) {
    CancelWaitingRequests();
    state_->waiting.clear();
  }
  ReportFailure(report, reason);
  if (const auto& tell = reconnect ? state_->disconnectedUnexpectedly : state_->disconnectedByClient) tell();
}

void CommsManager::KeepUnheardMessages() { state_->unheard.emplace(); }

void CommsManager::BeginAllowingAllMessages() {
  State& state = *state_;
  if (const auto unheard = std::exchange(state.unheard, std::nullopt))
    for (const auto& message : *unheard) ReceiveForwardedServerMessage(*message);
  if (state.status != ConnectionStatus::Connected) return;  // it may have ended with the last answer
  state.allowingAllMessages = true;
  for (auto& message : std::exchange(state.waiting, {})) Send(std::move(message));
  for (const auto& request : state.requests.All())
    if (!request->sent) state.SendRequest(*request);
}

void CommsManager::CancelWaitingRequests() {
  EndLostShields();
  state_->requests.CancelUnsent();
}

bool CommsManager::EndLostShields() {
  state_->lostShields.clear();
  return std::exchange(state_->hasLostOrder, false);
}

void CommsManager::RegisterOnSocketDisconnectedByClientCallback(std::function<void()> callback) {
  if (state_->disconnectedByClient) return Logger::Log("Attempt to Re-register OnSocketDisconnectedByClientCallback");
  state_->disconnectedByClient = std::move(callback);
}

void CommsManager::RegisterOnSocketDisconnectedUnexpectedlyCallback(std::function<void()> callback) {
  if (state_->disconnectedUnexpectedly)
    return Logger::Log("Attempt to Re-register OnSocketDisconnectedUnexpectedlyCallback");
  state_->disconnectedUnexpectedly = std::move(callback);
}

// --- every step ---

void CommsManager::HandOut() {
  State& state = *state_;
  std::erase_if(state.closing, [](const auto& protocol) { return protocol->Ended(); });
  if (!state.protocol) return;
  const ProtocolBase* from = state.protocol.get();
  for (ConnectionEvent& event : state.protocol->TakeEvents()) {
    // Ignore remaining events of a connection that was closed.
    if (state.protocol.get() != from) break;
    Logger::Guard([&] { Handle(event); });
  }
  // Send requests made by callbacks at once, because this step may wait for their responses.
  state.Flush();
}

void CommsManager::Handle(ConnectionEvent& event) {
  State& state = *state_;
  switch (event.kind) {
    case ConnectionEvent::Kind::Connected:
      state.status = ConnectionStatus::Connected;
      state.connecting.reset();
      return Introduce();
    case ConnectionEvent::Kind::ConnectionFailed:
      return ReportFailure(state.Drop(), UnableToConnect);
    case ConnectionEvent::Kind::Disconnected:
      return Disconnect(true);
    case ConnectionEvent::Kind::Received:
      auto* response = dynamic_cast<QxServerResponse*>(event.message.get());
      if ((response && state.requests.Answer(*response)) || state.distributor.Distribute(*event.message)) return;
      if (state.unheard && !response) return state.unheard->push_back(std::move(event.message));
      QxNetMessageDistributor::ReportUnheard(*event.message);
  }
}

void CommsManager::Tick() {
  State& state = *state_;
  if (state.IsOpen() && engine::Device::Connection() == engine::Reachability::None) return Disconnect(true);

  // The server may have given up a device that slept. The connection would notice that only after the next request, so
  // replace it, but first take the answers that arrived before the sleep.
  const engine::Driver& driver = engine::Driver::Current();
  if (state.IsOpen() && driver.HasSlept()) {
    constexpr double timeToReceive = 0.3;
    state.lostAt = driver.UnscaledTime() + timeToReceive;
    state.allowingAllMessages = false;  // messages wait for the new connection
  }
  if (state.lostAt && driver.UnscaledTime() >= state.lostAt) return Disconnect(true);

  if (!state.protocol) state.requests.CancelSent();  // a login may have sent one before it noticed the loss
  state.requests.Tick(driver.UnscaledDeltaTime());
}

// --- for the screens and the debug tools ---

void CommsManager::SetShield(std::function<std::shared_ptr<void>(TapShieldType, const QxServerRequest&)> show) {
  state_->showShield = std::move(show);
}

std::size_t CommsManager::TotalInProgressRequests() const { return state_->requests.Total(); }

std::vector<std::pair<std::string, std::string>> CommsManager::GetInProgressRequestData() const {
  std::vector<std::pair<std::string, std::string>> data;
  for (const auto& request : state_->requests.All()) {
    char elapsed[32];
    std::snprintf(elapsed, sizeof elapsed, "%.1f", request->elapsed);
    data.emplace_back(
        std::to_string(request->message->requestId),
        std::string(request->message->QualifiedName()) + " - " + elapsed + "/" + ToText(request->timeout));
  }
  return data;
}

}  // namespace corvane
