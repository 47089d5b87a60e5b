#pragma once

#include "battle/effects/FXDataBlocks.h"

namespace corvane {

class JsonObject;

// The format of blocks in recorded battles, which differs from that in definitions.

void RecordBlock(const FXBaseDataBlock& block, std::string& out);

// These throw Error for invalid data.
void ReadBlock(const JsonObject& json, std::shared_ptr<const VFXDataBlock>& block);  ///< creates the right type
void ReadBlock(const JsonObject& json, ProjectileVFXDataBlock& block);
void ReadBlock(const JsonObject& json, BeamVFXDataBlock& block);
void ReadBlock(const JsonObject& json, ComponentDataBlock& block);

/// Keeps the type.
std::shared_ptr<const VFXDataBlock> CopyOf(const VFXDataBlock& block);

}  // namespace corvane
