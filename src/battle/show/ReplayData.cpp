/*
 * Records a battle and converts it to and from a compressed file. A new recording collects its
 * groups as text through addGroup, and ToBytes joins them with the mission info and the other
 * fields. FromBytes keeps the groups as parsed JSON, which Group turns into playable objects one
 * at a time.
 */
#include "battle/show/ReplayData.h"

#include "account/ClientAccountData.h"
#include "battle/flow/MissionInfo.h"
#include "battle/show/AnimationSequenceGroup.h"
#include "battle/show/Compressor.h"
#include "foundation/Clock.h"
#include "foundation/Errors.h"
#include "foundation/TimeTools.h"

namespace corvane {

// `info` must not be null, as it is read at once. Its text is fixed here, so later changes to the
// mission info do not reach the file.
ReplayData::ReplayData(const QxGukey& id, std::shared_ptr<MissionInfo> info, std::string name, bool forceSave)
    : uniqueID(id.IsEmpty() ? QxGukey::NewRandom() : id),
      name(std::move(name)),
      missionInfo(std::move(info)),
      opponentPlayerID(missionInfo->opponentGukey),
      recordingDate(Clock::UtcNow()),
      forceSave(forceSave),
      missionInfoText_(missionInfo->ToJson().ToJson()) {
  if (Session::Current().HasLocalPlayer()) recordingPlayerID = LocalPlayer().KesplayerGukey();
}

void ReplayData::addGroup(const AnimationSequenceGroup& group) {
  text_.clear();  // keeps the memory, because growing a new text would be slow
  group.Record(text_);
  // Copied and not moved, so that `text_` keeps its memory.
  groups_.push_back(text_);
  itemCount_ += group.GetItemCount();
}

// Groups added here come before those read from a file. With none added, index 2 is element 2 of
// `read_`.
std::shared_ptr<AnimationSequenceGroup> ReplayData::Group(std::size_t index) const {
  if (index < groups_.size()) return AnimationSequenceGroup::FactoryFromJson(JsonObject::Parse(groups_[index]));
  const JsonObject* group = read_.At(index - groups_.size()).AsObject();
  if (!group) throw FormatError("The recorded battle contains an invalid group.");
  return AnimationSequenceGroup::FactoryFromJson(*group);
}

std::string ReplayData::ToBytes() const {
  std::string text = R"({"missionInfo":)" + missionInfoText_ + R"(,"groups":[)";
  bool first = true;
  const auto separate = [&] {
    // exchange returns the old value, so the first group gets no comma and the later ones do.
    if (!std::exchange(first, false)) text += ',';
  };
  for (const std::string& group : groups_) {
    separate();
    text += group;
  }
  for (const JsonValue& group : read_) {
    separate();
    group.WriteTo(text);
  }
  const double date = TimeTools::ToDouble(recordingDate);
  const std::string rest = JsonObject{
      {"recordingPlayerID", recordingPlayerID.ToString()},
      {"opponentPlayerID", opponentPlayerID.ToString()},
      {"recordingDate", date},
      {"savedDate", date},
      {"name", name},
      {"uniqueID", uniqueID.ToString()},
      {"playerWon", playerWon}}.ToJson();
  // Joins both parts into one object: `rest` loses its opening brace and continues after the
  // groups.
  return Compressor::CompressStringToBytes(text + "]," + rest.substr(1));
}

std::shared_ptr<ReplayData> ReplayData::FromBytes(std::string_view packed) {
  const JsonObject json = JsonObject::Parse(Compressor::DecompressBytesToString(packed));
  const std::shared_ptr<ReplayData> replay(new ReplayData);
  const JsonObject& info = json.GetObject("missionInfo");
  replay->missionInfo = MissionInfo::FactoryFromJson(info);
  // Taken from the JSON and not from `missionInfo`, whose name is replaced below, so saving again
  // keeps the stored info.
  replay->missionInfoText_ = info.ToJson();
  // The groups are not converted yet, so an invalid one is noticed in Group and not while loading.
  replay->read_ = json.GetArray("groups");
  replay->recordingPlayerID = QxGukey(json.Get<std::string>("recordingPlayerID"));
  replay->opponentPlayerID = QxGukey(json.Get<std::string>("opponentPlayerID"));
  replay->recordingDate = TimeTools::FromDouble(json.Get<double>("recordingDate", 0.0));
  replay->name = json.Get<std::string>("name", std::string());
  replay->missionInfo->missionName = replay->name;  // recordings do not store the mission's own name
  const auto id = json.Get<std::string>("uniqueID", std::string());
  replay->uniqueID = id.empty() ? QxGukey::NewRandom() : QxGukey(id);
  replay->playerWon = json.Get<bool>("playerWon", false);
  return replay;
}

}  // namespace corvane
