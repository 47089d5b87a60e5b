#pragma once

#include "features/raids/QxTask.h"

namespace corvane {

/// A raid in the arena: every battle is fought, against its opponents in turn.
class QxArenaRaidTask final : public QxRaidTask {
 public:
  using QxRaidTask::QxRaidTask;
  const char* DialogKey() const override { return "ArenaRaid"; }
  const QxPVP_ArenaOpponent& OpponentOf(std::size_t segment) const;  ///< throws when there is none

 private:
  engine::Routine FightBattles() override;
};

}  // namespace corvane
