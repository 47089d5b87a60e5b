#include "features/tutorial/TutorialElements.h"

#include "account/ClientAccountData.h"
#include "battle/units/Character.h"
#include "engine/scene/Scene.h"
#include "features/worldmap/regions/StoryRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "ui/heroes/CharacterPortraitContainer.h"
#include "ui/screens/ScreenDialogController.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

using engine::SceneObject;

namespace {

/// Returns true if the next battle of the story does not need the hero, because the last team fought without it.
bool IsSpare(const std::shared_ptr<Character>& hero) {
  const auto& story = LocalPlayer().Get<WorldMap>().ActiveStoryRegions();
  std::vector<QxGukey> needed = story.empty() ? std::vector<QxGukey>() : story.back()->lastUsedTeam();
  const auto isSpare = [&](const auto& one) {
    return one->IsUsableInCombat() && !one->IsSpiritHero() &&  // spirits are in another list
           std::ranges::count(needed, one->uniqueID) == 0 &&
           !LocalPlayer().IsItemWithIDBusyInContext(one->uniqueID, BusyContext::Any);
  };
  // Players without other heroes must spare one of the team.
  while (!needed.empty() && std::ranges::none_of(LocalPlayer().getAllHeroes(), isSpare)) needed.pop_back();
  return isSpare(hero);
}

bool ShowsHero(const SceneObject& object, std::string_view heroKey) {
  const auto* portrait = object.Get<CharacterPortraitContainer>();
  const auto hero = portrait ? portrait->GetCharacter() : nullptr;
  return hero && (heroKey == "spare" ? IsSpare(hero) : hero->BaseXMLName == heroKey);
}

}  // namespace

SceneObject* findUIElementInHierarchy(std::string_view name, SceneObject& root, const ElementSearch& how) {
  const bool isNamed = how.allowWildcard ? root.Name().starts_with(name) : root.Name() == name;
  if (isNamed && (how.allowInactive || root.ActiveInTree()) &&
      (how.forHeroKey.empty() || ShowsHero(root, how.forHeroKey)))
    return &root;
  for (SceneObject* child : root.Children())
    if (SceneObject* found = findUIElementInHierarchy(name, *child, how)) return found;
  return nullptr;
}

SceneObject* findUIElementInSceneByName(std::string_view name, const ElementSearch& how) {
  if (name.empty() || !ScreenDirector::ScreenDirectorIsInitialized()) return nullptr;
  const auto search = [&](const auto& screens) -> SceneObject* {
    for (const auto* screen : screens)
      if (SceneObject* found = findUIElementInHierarchy(name, screen->Object(), how)) return found;
    return nullptr;
  };
  if (SceneObject* found = search(ScreenDirector::Director().ScreensOnStack())) return found;
  if (SceneObject* found = search(ScreenDirector::Director().DialogsOnStack())) return found;
  for (SceneObject* root : engine::Scene::Current().Roots())
    if (root->ActiveSelf() && root->Name() != "ScreenCache")
      if (SceneObject* found = findUIElementInHierarchy(name, *root, how)) return found;
  return nullptr;
}

}  // namespace corvane
