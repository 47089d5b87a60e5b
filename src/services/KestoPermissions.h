#pragma once

#include <cstdint>

#include "engine/Binding.h"
#include "engine/scene/Component.h"

namespace corvane {

/// Hides its object if the account lacks a permission.
class KestoPermissions : public engine::Component {
 public:
  enum class PermissionLevelRequired : std::int32_t { QA, Developer };

  void Bind(engine::Binding& bind) override;
  void OnStarted() override;

  PermissionLevelRequired RequiredPermissionLevel = PermissionLevelRequired::QA;

 private:
  bool IsAllowed() const;
};

}  // namespace corvane
