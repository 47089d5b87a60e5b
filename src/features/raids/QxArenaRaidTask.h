#pragma once

#include "features/raids/QxTask.h"

namespace corvane {

/// A raid in the arena. Simulates every battle and takes its opponents in turn.
class QxArenaRaidTask final : public QxRaidTask {
 public:
  using QxRaidTask::QxRaidTask;
  const char* DialogKey() const override { return "ArenaRaid"; }
  const QxPVP_ArenaOpponent& OpponentOf(std::size_t segment) const;  ///< throws FormatError if there are no opponents

 private:
  engine::Routine FightBattles() override;
};

}  // namespace corvane
