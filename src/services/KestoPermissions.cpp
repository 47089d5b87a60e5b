/*
 * Switches its scene object on or off once at start, according to the permission flags of the
 * local player's account.
 */
#include "services/KestoPermissions.h"

#include <string_view>
#include <utility>

#include "account/ClientAccountData.h"

namespace corvane {

void KestoPermissions::Bind(engine::Binding& bind) {
  using enum PermissionLevelRequired;
  constexpr std::pair<PermissionLevelRequired, std::string_view> names[] = {{QA, "QA"}, {Developer, "Developer"}};
  bind.Value("RequiredPermissionLevel", RequiredPermissionLevel, QA, names);
}

void KestoPermissions::OnStarted() { Object().SetActive(IsAllowed()); }

bool KestoPermissions::IsAllowed() const {
  // Without a local player there are no flags to read, so the object is hidden.
  if (!Session::Current().HasLocalPlayer()) return false;
  const ClientAccountData& player = LocalPlayer();
  // Developers pass both levels, QA permission only the QA level.
  return player.HasDeveloperPermissons ||
         (RequiredPermissionLevel == PermissionLevelRequired::QA && player.HasQAPermissions);
}

}  // namespace corvane
