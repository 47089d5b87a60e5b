/*
 * Supplies the button base class with the festival's data: eventID is the key of a row in the
 * festivals table, which gives the time span and the texts.
 */
#include "features/festivals/FestivalEventButtonController.h"

#include "gamedata/GameData.h"

namespace corvane {

Row FestivalEventButtonController::GetDataRow() const { return GameData::Current().festivalsData.Find(eventID); }

std::string FestivalEventButtonController::GetTimeSpanID() const { return GetDataRow().GetOr("timespan", ""); }

EventButtonController::Texts FestivalEventButtonController::TextsOf(const Row& row) const {
  return {row.GetOr("title", ""), eventID, row.GetOr("title", "Festival"), row.GetOr("description", "Festival")};
}

}  // namespace corvane
