#pragma once

#include <memory>
#include <string>

#include "foundation/DateTime.h"
#include "foundation/QxGukey.h"

namespace corvane {

class AnimationSequenceGroup;
class MissionInfo;

/// A recorded battle. Groups are written as text when they are added, and read when they are shown.
class ReplayData {
 public:
  ReplayData(const QxGukey& id, std::shared_ptr<MissionInfo> info, std::string name, bool forceSave,
             bool launchImmediately = false);
  /// Of a packed file, which may come from another player. Throws Error for what is no recorded battle.
  static std::shared_ptr<ReplayData> FromBytes(std::string_view packed);
  std::string ToBytes() const;

  QxGukey uniqueID;
  std::string name;
  std::shared_ptr<MissionInfo> missionInfo;
  DateTime timestamp;
  bool forceSave = false;
  bool launchImmediately = false;
  bool playerWon = false;

  void addGroup(const AnimationSequenceGroup& group);
  std::size_t GroupCount() const;
  std::shared_ptr<AnimationSequenceGroup> Group(std::size_t index) const;
  std::size_t ItemCount() const;  ///< steps in all groups

 private:
  struct Text;
  std::shared_ptr<Text> text_;
};

}  // namespace corvane
