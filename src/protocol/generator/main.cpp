/*
 * Generates a header and a source file for each domain of the schema, and one registry for all.
 * The schema is read completely before the first write, so an error in it leaves the output folder
 * untouched.
 */
#include <exception>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <sstream>

#include "protocol/generator/Emit.h"
#include "protocol/generator/Schema.h"

namespace {

/// Leaves unchanged files alone, so that their users are not rebuilt.
void Write(const std::filesystem::path& file, const std::string& text) {
  std::stringstream before;
  before << std::ifstream(file).rdbuf();
  // A missing file also reads as empty, so the second test makes sure that an empty text still
  // creates its file.
  if (before.str() == text && std::filesystem::exists(file)) return;
  std::ofstream out(file);
  // Flushing here brings buffered write errors to light.
  if (!(out << text) || !out.flush()) throw std::runtime_error("cannot write " + file.string());
}

}  // namespace

int main(int count, char** arguments) {
  if (count != 3) {
    std::cerr << "use: generate SCHEMA_FOLDER OUT_FOLDER\n";
    return 2;
  }
  try {
    const schema::Schema schema = schema::Read(arguments[1]);
    const std::filesystem::path out = arguments[2];
    std::filesystem::create_directories(out);
    for (const schema::Domain& domain : schema.domains) {
      Write(out / (domain.name + ".h"), EmitHeader(schema, domain));
      Write(out / (domain.name + ".cpp"), EmitSource(schema, domain));
    }
    Write(out / "registry.cpp", EmitRegistry(schema));
  } catch (const std::exception& error) {
    std::cerr << error.what() << "\n";
    return 1;
  }
}
