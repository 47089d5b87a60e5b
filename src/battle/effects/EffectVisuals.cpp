/*
 * Maps each shared visual to the data block that plays it. A constant table holds name, locator
 * and duration, MakeBlocks turns it into blocks with full paths, and VisualOf keeps these in a
 * static array indexed by the enum's number. ShowVisual plays the block with the unit as both
 * source and target.
 */
#include "battle/effects/EffectVisuals.h"

#include "battle/show/Show.h"

namespace corvane {
namespace {

struct Visual {
  const char* name;
  Locator locator;
  float duration = 1;
};

// Rows must stand in the order of EffectVisual, because the enum's number is the index. Those
// without a third value last 1.
constexpr Visual visuals[] = {{"", Locator::none},
                              {"generic_buff", Locator::locator_hit, 3},
                              {"attack_buff", Locator::locator_hit},
                              {"basic_heal", Locator::locator_characterRoot},
                              {"bomb_debuff", Locator::locator_hit},
                              {"bubble_shield_buff", Locator::locator_characterRoot},
                              {"confuse_debuff", Locator::locator_hit},
                              {"marked_debuff", Locator::locator_hit},
                              {"provoke_debuff", Locator::locator_hit},
                              {"quick_heal", Locator::locator_characterRoot},
                              {"respawn", Locator::locator_characterRoot, 0.2f},
                              {"shield_buff", Locator::locator_characterRoot},
                              {"shield_debuff", Locator::locator_characterRoot},
                              {"sleep_debuff", Locator::locator_characterRoot},
                              {"small_explosion", Locator::locator_hit},
                              {"stun_debuff", Locator::locator_hit},
                              {"taunt_buff", Locator::locator_hit},
                              {"vfx\\vfx_shared\\vert_lines", Locator::locator_characterRoot}};
constexpr std::size_t count = std::size(visuals);
// Stops the build if a row is added or missing, but can't notice two rows in the wrong order.
static_assert(count == static_cast<std::size_t>(EffectVisual::VertLines) + 1);

std::array<VFXDataBlock, count> MakeBlocks() {
  std::array<VFXDataBlock, count> blocks;
  // Starts at 1 to leave the block for None as constructed.
  for (std::size_t i = 1; i < count; ++i) {
    const std::string name = visuals[i].name;
    // "attack_buff" gets the default path in front, while a name that starts with "vfx" is already
    // a full path.
    blocks[i].name = name.starts_with("vfx") ? name : std::string(DEFAULT_STATUS_VFX_PATH) + name;
    blocks[i].duration = visuals[i].duration;
    blocks[i].spawnLocator = visuals[i].locator;
  }
  return blocks;
}

}  // namespace

const VFXDataBlock& VisualOf(EffectVisual visual) {
  // Built on the first call and kept, so the returned reference stays valid.
  static const std::array<VFXDataBlock, count> blocks = MakeBlocks();
  return blocks[static_cast<std::size_t>(visual)];
}

void ShowVisual(Show& show, const BattleEntity& unit, EffectVisual visual) {
  if (visual != EffectVisual::None) show.Play(unit, unit, VisualOf(visual));
}

}  // namespace corvane
