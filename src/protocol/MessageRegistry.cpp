/*
 * Finds message classes by type id, separately for messages that the client and the realm read.
 * The lists of all domains are merged into lookup tables on first use, which are only read
 * afterwards.
 */
#include <unordered_map>

#include "protocol/Domains.h"
#include "protocol/MessageClass.h"

namespace corvane {

namespace {

struct Tables {
  std::vector<const MessageClass*> all;
  std::unordered_map<std::uint16_t, const MessageClass*> client, realm;

  // The local static is built by the first call, even if several threads make it at once.
  static const Tables& Get() {
    static const Tables tables;
    return tables;
  }

 private:
  Tables() {
    // `type` is a copy of the pointer to the domain's list, so it can advance to the closing null.
    for (const MessageClass* const* type : Domains::All)
      for (; *type; ++type) all.push_back(*type);
    for (const MessageClass* type : all) {
      // A class may be in both tables. If an id occurs twice in one table, emplace keeps the first
      // class.
      if (type->clientReads) client.emplace(type->typeId, type);
      if (type->realmReads) realm.emplace(type->typeId, type);
    }
  }
};

const MessageClass* Look(const std::unordered_map<std::uint16_t, const MessageClass*>& table, std::uint16_t typeId) {
  const auto found = table.find(typeId);
  return found == table.end() ? nullptr : found->second;
}

}  // namespace

const MessageClass* MessageRegistry::ForClient(std::uint16_t typeId) { return Look(Tables::Get().client, typeId); }
const MessageClass* MessageRegistry::ForRealm(std::uint16_t typeId) { return Look(Tables::Get().realm, typeId); }
std::span<const MessageClass* const> MessageRegistry::All() { return Tables::Get().all; }
std::string_view MessageRegistry::VersionFingerprint() { return Domains::Fingerprint; }

}  // namespace corvane
