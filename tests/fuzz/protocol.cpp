// Reads any bytes as the body of any message class. This must not crash or hang, and a complete message must be the
// same after it is written and read again.
#include <cstdlib>

#include "protocol/MessageClass.h"
#include "protocol/Wire.h"

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  using namespace corvane;
  if (size < 2) return 0;
  const auto classes = MessageRegistry::All();
  const MessageClass& type = *classes[(data[0] << 8 | data[1]) % classes.size()];

  const auto message = type.make();
  WireReader reader({data + 2, size - 2});
  message->FromBinary(reader);
  if (reader.Failed()) return 0;

  std::vector<std::uint8_t> bytes;
  WireWriter writer(bytes);
  message->ToBinary(writer);
  const auto copy = type.make();
  WireReader again(bytes);
  copy->FromBinary(again);
  if (again.Failed() || again.Left() > 0 || !(*copy == *message) || copy->ToString() != message->ToString())
    std::abort();
  return 0;
}
