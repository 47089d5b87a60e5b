#pragma once

#include "battle/effects/FXDataBlocks.h"

namespace corvane {

class JsonObject;

// How recorded battles hold the blocks that their steps play. Definitions have forms of their own.

void RecordBlock(const FXBaseDataBlock& block, std::string& out);

// These throw Error for what is missing or malformed.
void ReadBlock(const JsonObject& json, std::shared_ptr<const VFXDataBlock>& block);  ///< of its kind
void ReadBlock(const JsonObject& json, ProjectileVFXDataBlock& block);
void ReadBlock(const JsonObject& json, BeamVFXDataBlock& block);
void ReadBlock(const JsonObject& json, ComponentDataBlock& block);

/// Of its kind.
std::shared_ptr<const VFXDataBlock> CopyOf(const VFXDataBlock& block);

}  // namespace corvane
