#pragma once

namespace corvane::content {

class Sources;

// A step turns some of the sources into others. It throws Error, naming the file, for what it cannot use.
// Each is declared here, defined in a file of its own and named in the table in Pack.cpp.

/// A hero's sheet becomes its rows, texts, definitions and portraits.
void MakeHeroes(Sources& sources);

/// The figures of heroes and enemies: their portraits' heads on the bodies of `figures/`, in parts that move. Each
/// archetype becomes a bundle with its rigs, and an atlas.
void MakeFigures(Sources& sources);

/// The pictures of the currencies are also there for texts, which show them between their letters.
void DrawInlineSprites(Sources& sources);

/// The drawings of `drawings/BUNDLE/` become the PNG pictures of that bundle; those of `drawings/parts/` are for all.
void DrawPictures(Sources& sources);

/// The tables of `texts/` and `quests/` become the game's database.
void PackDatabase(Sources& sources);

/// The PNG pictures of a bundle "atlas-NAME" go onto one sheet, the atlas NAME; those that do not fit onto further
/// sheets, each a bundle of its own. A file "borders.csv" says what keeps its size when a sprite is stretched.
void PackAtlases(Sources& sources);

/// Other pictures take the form that loads fastest.
void StorePictures(Sources& sources);

/// Scores (Score.h) are played into files of sound.
void PlayScores(Sources& sources);

}  // namespace corvane::content
