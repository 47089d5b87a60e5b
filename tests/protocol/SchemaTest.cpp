#include "protocol/generator/Schema.h"

#include <unistd.h>

#include <fstream>

namespace {

std::string Fault(const std::string& text) {
  const auto folder = std::filesystem::temp_directory_path() / ("schema" + std::to_string(getpid()));
  std::filesystem::create_directory(folder);
  std::ofstream(folder / "trial.txt") << "domain trial\n" << text;
  std::string fault;
  try {
    schema::Read(folder);
  } catch (const std::exception& error) {
    fault = error.what();
  }
  std::filesystem::remove_all(folder);
  return fault;
}

TEST(Schema, ErrorsNameTheFaultAndItsPlace) {
  const std::pair<const char*, const char*> cases[] = {
      {"record A { x int32 }", ""},
      {"record A {\n x int32 = }", "trial.txt:3: \"}\" instead of a value"},
      {"record A { x int32", "trial.txt: end: \"\" instead of a name"},
      {"thing A", "trial.txt:2: \"thing\" instead of a kind of class"},
      {"record A { x ? }", "trial.txt:2: cannot read ? }"},
      {"constants A { X = \"open }", "trial.txt:2: a text without end"},
      {"record A { x B }", "trial.txt:2: A: unknown type B"},
      {"record A { x int32 }\nrecord A", "trial.txt:3: A is also in trial.txt:2"},
      {"record A { x int32 x int8 }", "A: x is there twice"},
      {"record A { x int32 }\nrecord B : A { x int8 }", "B: x is also in its base"},
      {"record A { b B[] }\nrecord B { a A }", "contains itself: A B A"},
      {"record A { x boolean[] }", "A: x: lists cannot contain boolean"},
      {"record A\nrecord B { a A[] }", "B: a: a list of nothing"},
      {"enum A { x = 1 y = 1 }", "A: y: values must differ and fit a byte"},
      {"enum A { x = 255 y }", "A: y: values must differ and fit a byte"},
      {"push A 7\nnotice B 7", "B: another message has the same id"},
      {"push A", "A: a message needs an id"},
      {"record A size 5 { x int32 }", "A: size should be 4"},
      {"record A size 4 { x QxDate }", "A: empty should be 4"},
      {"record A { x int32 y int8 shown x y }", "A: \"shown\" must name each own field once, in another order"},
      {"record QxServerRequest\nrequest ARequest 7", "ARequest: no answer called AResponse"},
  };
  for (const auto& [text, expected] : cases) {
    const std::string fault = Fault(text);
    EXPECT_TRUE(*expected ? fault.find(expected) != std::string::npos : fault.empty()) << text << "\ngives " << fault;
  }
}

}  // namespace
