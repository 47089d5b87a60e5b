#include "gamedata/Definitions.h"

#include <map>
#include <typeindex>

#include "assets/Assets.h"
#include "assets/events.h"
#include "foundation/Errors.h"
#include "foundation/Logger.h"
#include "foundation/TextTools.h"
#include "net/CommsManager.h"
#include "protocol/mission.h"
#include "session/Dialogs.h"

namespace corvane {
namespace {

struct State {
  std::map<std::pair<std::string, std::type_index>, std::shared_ptr<const void>> read;  // null: invalid
  std::map<std::string, AssetData> sent;                                                // received from the server
  Subscription onReset = EventManager::Listen<AssetBundlesReset>([this](const AssetBundlesReset&) {
    read.clear();
    sent.clear();
  });

  static State& Get() {
    static State state;
    return state;
  }
};

}  // namespace

AssetData Definitions::LoadString(std::string_view file) {
  if (file.empty()) {
    Logger::Error("Refusing to load an xml string for file because the file name is missing");
    return {};
  }
  const std::string name = LowerCase(file);
  const auto& sent = State::Get().sent;
  const auto found = sent.find(name);
  return found == sent.end() ? Assets::Read("gamedata_xmldata", name) : found->second;
}

std::shared_ptr<const void> Definitions::Find(std::string_view file, const Type& type) {
  if (file.empty()) {
    Logger::Error("LoadXML failed because the file was null", Logger::LocalAndRemote);
    return nullptr;
  }
  auto& read = State::Get().read;
  const std::pair key(LowerCase(file), std::type_index(type.id));
  if (const auto found = read.find(key); found != read.end()) return found->second;
  const AssetData text = type.inJson ? Assets::Read("gamedata_json", "json_" + key.first) : LoadString(key.first);
  if (text.Bytes().empty()) return nullptr;  // the server may still send it
  return read[key] = Parse(key.first, text.Text(), type.inJson, type);
}

std::shared_ptr<const void> Definitions::Parse(std::string_view file, std::string_view text, bool isJson,
                                               const Type& type) {
  const auto [record, fields] = type.make();
  try {
    isJson ? ReadJsonRecord(fields, text, file) : ReadXmlRecord(fields, type.xmlRoot, text, file);
    return record;
  } catch (const Error& error) {
    Logger::Error((isJson ? "JSON" : "XML") + (" parse error in " + std::string(file)) +
                  ", Exception was: " + error.what());
    return nullptr;
  }
}

void Definitions::LoadMissionXMLs(std::vector<std::string> files, OnMission onMission) {
  QxMission_MissionXMLsRequest request;
  for (const std::string& file : files) {
    if (const AssetData text = LoadString(file))
      onMission(file, text.Text());
    else
      request.missionNames.push_back(file);
  }
  if (request.missionNames.empty()) return;

  CommsManager::Instance().Request(
      std::move(request), {.shield = TapShieldType::None},
      [files = std::move(files), onMission = std::move(onMission)](ResponseResult,
                                                                   QxMission_MissionXMLsResponse* response) {
        if (!response) return Dialogs::Current().PresentBasicConnectionErrorDialog("errormessage_serverfailedrespond");
        if (!response->success)  // the texts stay empty, which the callers tell the player
          Logger::Error("The server refused missions: " + response->failReasonStr, Logger::LocalAndRemote);
        for (QxTextProperty& mission : response->missionXMLStringPairs)
          if (!mission.value.empty()) State::Get().sent[LowerCase(mission.key)] = AssetData(std::move(mission.value));
        for (const std::string& file : files) {
          const AssetData text = LoadString(file);
          if (!text)
            Logger::Warning("Failed to cache xml file for filename", Logger::LocalAndRemote, {{"filename", file}});
          onMission(file, text.Text());
        }
      });
}

void Definitions::ClearCache() { State::Get().read.clear(); }

}  // namespace corvane
