#include "realm/game/Collection.h"

#include "gamedata/GameData.h"
#include "protocol/hero.h"

namespace corvane::realm {

void Collection::Add(const GameData& data, const QxItem_HeroItem& hero) {
  const HeroData* kind = data.heroData.Find(hero.heroKey);
  if (!kind || !kind->isCollectible) return;  // null if its row was removed from the content
  const std::string& name = hero.isAscended ? kind->ascendedXmlName : hero.heroKey;
  if (known.insert(name).second) unseen.insert(name);
}

}  // namespace corvane::realm
