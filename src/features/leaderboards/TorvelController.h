#pragma once

#include <string>

#include "engine/Binding.h"

namespace engine {
class Text;
}

namespace corvane {

class FestivalWidget;

/// The herald's island on the map, who knows how the guilds stand.
class TorvelController : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnStarted() override;

 private:
  engine::Ref<engine::Text> title_;
  engine::Ref<FestivalWidget> widget_;
  std::string indicatorLocation_;
};

}  // namespace corvane
