#include "features/festivals/FestivalEventButtonController.h"

#include <limits>

#include "features/festivals/EventDialog.h"
#include "gamedata/GameData.h"
#include "gamedata/Timespans.h"
#include "ui/screens/BasicDialogPresenter.h"

namespace corvane {

Row FestivalEventButtonController::GetDataRow() const { return GameData::Current().festivalsData.Find(eventID); }

std::string FestivalEventButtonController::GetTimeSpanID() const { return GetDataRow().GetOr("timespan", ""); }

void FestivalEventButtonController::RefreshDisplay() {
  const Row row = GetDataRow();
  if (!row) return;
  displayPriority = row.GetOr("displayPriority", std::numeric_limits<std::int32_t>::max());
  SetEventName(row.GetOr("title", ""), false);
  SetButtonImagery();
}

void FestivalEventButtonController::OnButtonClicked() {
  const Row row = GetDataRow();
  if (!row || EventDialog::SpawnFromData(eventID, IsTimeWithinTimespan(ClientTime::CurrentTime(), GetTimeSpanID())))
    return;
  TellPlayer(row.GetOr("title", "Festival"), row.GetOr("description", "Festival"));
}

}  // namespace corvane
