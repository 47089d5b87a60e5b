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

/// A recorded battle with its units and everything shown. Groups are converted to text when added and parsed when
/// played.
class ReplayData {
 public:
  /// Starts a recording. An empty id is replaced by a new one.
  ReplayData(const QxGukey& id, std::shared_ptr<MissionInfo> info, std::string name, bool forceSave);
  /// Reads a compressed file, which may come from another player. Throws Error if it is invalid.
  static std::shared_ptr<ReplayData> FromBytes(std::string_view packed);
  std::string ToBytes() const;

  QxGukey uniqueID;
  std::string name;
  std::shared_ptr<MissionInfo> missionInfo;
  QxGukey recordingPlayerID;
  QxGukey opponentPlayerID;  ///< empty if there is none
  DateTime recordingDate;
  bool playerWon = false;
  bool forceSave = false;  ///< also save victories

  void addGroup(const AnimationSequenceGroup& group);
  std::size_t GroupCount() const { return groups_.size() + read_.Size(); }
  /// Throws Error if the group is invalid.
  std::shared_ptr<AnimationSequenceGroup> Group(std::size_t index) const;
  std::size_t ItemCount() const { return itemCount_; }  ///< number of steps in a new recording

 private:
  ReplayData() = default;

  std::string missionInfoText_;
  std::vector<std::string> groups_;  // of a new recording
  JsonArray read_;                   // of a file
  std::string text_;                 // the group that is being added
  std::size_t itemCount_ = 0;
};

}  // namespace corvane
