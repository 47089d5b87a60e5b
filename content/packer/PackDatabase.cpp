/*
 * Gathers the tables of texts and quests as inputs of one SQLite database and also writes built-in
 * texts as separate files for each language. PutBuiltInTexts only reads its tables and has to run
 * before TakeAll removes tables from the sources.
 */
#include "content/packer/Sources.h"
#include "content/packer/Steps.h"
#include "foundation/Table.h"
#include "gamedata/GameDatabase.h"

namespace corvane::content {
namespace {

using Files = std::map<std::string, SourceFilePtr>;

Files TakeAll(Sources& sources, const char* pattern) {
  Files files;
  for (const std::string& path : sources.Find(pattern)) files.emplace(path, sources.Take(path));
  return files;
}

std::vector<Table> Read(const Files& files) {
  std::vector<Table> tables;
  for (const auto& [path, file] : files) tables.emplace_back("content/" + path, file->Data(), Table::Cells::Plain);
  return tables;
}

/// Creates one file per language for the time before the database is downloaded.
void PutBuiltInTexts(Sources& sources, const std::string& path) {
  const Table texts("content/" + path, sources.Read(path), Table::Cells::Plain);
  for (const std::string_view language : texts.Columns()) {
    // The first column holds the keys and is no language.
    if (language == texts.Columns().front()) continue;
    std::string lines = "key,text\n";
    // Rows without a text in this language are left out. A table `menu` with the columns key,
    // en_us and de gives `menu[en_us].csv` and `menu[de].csv`.
    for (const Row row : texts)
      if (row.Has(language)) lines += std::string(row.Key()) + ",\"" + row.GetOr(language, "") + "\"\n";
    sources.Put("builtin/GameData/localization/" + AssetName(path) + '[' + std::string(language) + "].csv", lines);
  }
}

}  // namespace

void PackDatabase(Sources& sources) {
  for (const std::string& path : sources.Find("texts/builtin/*.csv")) PutBuiltInTexts(sources, path);
  const Files texts = TakeAll(sources, "texts/*.csv");
  const Files quests = TakeAll(sources, "quests/*.csv");
  std::vector<SourceFilePtr> inputs;
  for (const Files* files : {&texts, &quests})
    for (const auto& [path, file] : *files) inputs.push_back(file);
  if (inputs.empty()) return;
  // The function captures both maps, whose pointers keep the files alive until it has run.
  sources.Put("bundles/gamedatabase/db.sqlite", "database 1", inputs,
              [texts, quests] { return GameDatabase::Make(Read(texts), Read(quests)); });
}

}  // namespace corvane::content
