#pragma once

namespace corvane::content {

class Sources;

// Steps convert source files. They throw Error with the file name if a file is invalid. Declare each step here, define
// it in its own file and add it to the table in Pack.cpp.

/// Creates rules, texts, definitions and portraits from the sheets of heroes.
void MakeHeroes(Sources& sources);

/// Creates the figures of heroes and enemies from their portraits and the bodies in `figures/`. Each archetype gets a
/// bundle with rigs and an atlas.
void MakeFigures(Sources& sources);

/// Copies the pictures of currencies for use inside texts.
void DrawInlineSprites(Sources& sources);

/// Converts `drawings/BUNDLE/` to PNG pictures of this bundle. All drawings can use `drawings/parts/`.
void DrawPictures(Sources& sources);

/// Creates the database from `texts/` and `quests/`.
void PackDatabase(Sources& sources);

/// Puts the PNG pictures of a bundle "atlas-NAME" onto one sheet. Further sheets become separate bundles. "borders.csv"
/// defines the edges of sprites that do not stretch.
void PackAtlases(Sources& sources);

/// Converts other pictures to the format that loads fastest.
void StorePictures(Sources& sources);

/// Converts scores (Score.h) to sound files.
void PlayScores(Sources& sources);

}  // namespace corvane::content
