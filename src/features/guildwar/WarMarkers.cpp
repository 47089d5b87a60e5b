#include "features/guildwar/WarMarkers.h"

#include <cmath>
#include <numbers>

#include "engine/ui/Image.h"
#include "features/guilds/GuildInfoVis.h"
#include "features/guildwar/AnyWar.h"
#include "features/guildwar/OwnGuild.h"
#include "ui/controls/SafeSetActive.h"

namespace corvane {

void GuildWarGuildObject::Bind(engine::Binding& bind) {
  bind.Value("slot", slot_, slot_);
  bind("guildInfoVis", guildInfoVis_);
  bind("vfx", vfx_, engine::Need::Optional);
}

bool GuildWarGuildObject::SetGuild(const AnyWar& war) {
  const auto index = static_cast<std::size_t>(slot_ - 1);
  const bool isThere = index < war.getGuilds().size();
  Object().SetActive(isThere);
  if (!isThere) return false;
  const QxGukey& guildID = war.getGuilds()[index].guildID;
  const bool isOwn = IsOwnGuild(guildID);
  guildInfoVis_->LoadAndSetInfoForGukey(guildID.ToString(), war.getSpriteFrameNameForGuild(guildID));
  SafeSetActive(vfx_, isOwn);
  return isOwn;
}

void GuildWarLineScript::Bind(engine::Binding& bind) {
  bind("left", left_.half);
  bind("right", right_.half);
  bind("arrowLeft", left_.arrow);
  bind("arrowRight", right_.arrow);
  bind("impact", impact_, engine::Need::Optional);
}

void GuildWarLineScript::Connect(engine::Vec2 from, engine::Vec2 to) {
  engine::Place place = Object().GetPlace();
  const engine::Vec2 way = to - from;
  place.position = (from + to) * 0.5f;
  place.size.x = std::hypot(way.x, way.y);
  place.rotation = std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>;
  Object().SetPlace(place);
}

void GuildWarLineScript::SetColors(engine::Color color1, engine::Color color2, engine::Color defaultColor) {
  if (left_.color == color1 && right_.color == color2) return;
  left_.color = color1;
  right_.color = color2;
  for (const End* end : {&left_, &right_}) {
    end->half->SetColor(end->color.WithAlpha(lineAlpha));
    end->arrow->SetColor(end->color.WithAlpha(lineAlpha));
  }
  const bool isHeld1 = color1 != defaultColor && color1 != color2, isHeld2 = color2 != defaultColor && color1 != color2;
  SafeSetActive(left_.arrow, isHeld1);
  SafeSetActive(right_.arrow, isHeld2);
  SafeSetActive(impact_, isHeld1 && isHeld2);
  // Let the arrows overlap a little in the middle.
  const float width = Object().GetPlace().size.x;
  left_.Run(isHeld1 ? (isHeld2 ? 0.55f : 1) * width : 0);
  right_.Run(isHeld2 ? (isHeld1 ? -0.55f : -1) * width : 0);
}

void GuildWarLineScript::End::Run(float way) {
  running.Stop();
  arrow->Object().SetPosition({});
  if (way != 0) running = engine::Tween::Position(arrow->Object(), {way, 0}, 2.5f).Loop(-1);
}

void GuildWarBoardAirship::Bind(engine::Binding& bind) { bind("airshipSprite", airshipSprite_); }

void GuildWarBoardAirship::Init(engine::Color color) { airshipSprite_->SetColor(color); }

void GuildWarBoardAirship::SpawnAnimationAndMoveTo(engine::Vec2 position) {
  Object().SetScale({0, 0});
  engine::Tween::Scale(Object(), {1, 1}, 1);
  engine::Tween::Position(Object(), Object().GetPlace().position + engine::Vec2{0, 60}, 1).Then([this, position] {
    MoveTo(position);
  });
}

void GuildWarBoardAirship::MoveTo(engine::Vec2 position) {
  constexpr float speed = 200;  // units a second
  const engine::Vec2 way = position - Object().GetPlace().position;
  if (way.x > 0) Object().SetScale({-1, 1});
  engine::Tween::Position(Object(), position, std::hypot(way.x, way.y) / speed).Then([this] {
    engine::Tween::Opacity(Object(), 0, 1).Then([this] { Object().Destroy(); });
  });
}

}  // namespace corvane
