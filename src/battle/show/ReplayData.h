#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/DateTime.h"
#include "foundation/Json.h"
#include "foundation/QxGukey.h"

namespace corvane {

class AnimationSequenceGroup;
class MissionInfo;

/// A recorded battle: who fought, and all that was shown. Groups become text when they are added, and are read when
/// they are shown.
class ReplayData {
 public:
  /// Begins a recording. An empty id gets a new one.
  ReplayData(const QxGukey& id, std::shared_ptr<MissionInfo> info, std::string name, bool forceSave);
  /// Of a packed file, which may come from another player. Throws Error for what is no recorded battle.
  static std::shared_ptr<ReplayData> FromBytes(std::string_view packed);
  std::string ToBytes() const;

  QxGukey uniqueID;
  std::string name;
  std::shared_ptr<MissionInfo> missionInfo;
  QxGukey recordingPlayerID;
  QxGukey opponentPlayerID;  ///< empty without one
  DateTime recordingDate;
  bool playerWon = false;
  bool forceSave = false;  ///< also a battle that was won

  void addGroup(const AnimationSequenceGroup& group);
  std::size_t GroupCount() const { return groups_.size() + read_.Size(); }
  /// Throws Error when it is malformed.
  std::shared_ptr<AnimationSequenceGroup> Group(std::size_t index) const;
  std::size_t ItemCount() const { return itemCount_; }  ///< steps in all groups of a recording

 private:
  ReplayData() = default;

  std::string missionInfoText_;
  std::vector<std::string> groups_;  // recorded
  JsonArray read_;                   // or out of a file
  std::string text_;                 // of the one that is being added
  std::size_t itemCount_ = 0;
};

}  // namespace corvane
