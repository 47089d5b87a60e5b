#include "net/Frames.h"

#include "foundation/Errors.h"
#include "foundation/Logger.h"
#include "protocol/MessageClass.h"
#include "protocol/Wire.h"

namespace corvane {

void WriteFrame(const QxNetMessageBase& message, std::vector<std::uint8_t>& out) {
  const std::size_t size = message.GetBinarySize();
  if (size > FrameCutter::MaximumBody)
    throw Error(std::string(message.QualifiedName()) + " of " + std::to_string(size) + " bytes is too long to send");
  WireWriter writer(out);
  writer.Write_uint16(message.TypeId());
  if (!message.IsFixedSize()) writer.Write_uintv(static_cast<std::uint32_t>(size));
  message.WriteBody(writer.Extend(size));
}

void FrameCutter::Append(std::span<const std::uint8_t> bytes) {
  received_.erase(received_.begin(), received_.begin() + static_cast<std::ptrdiff_t>(read_));
  read_ = 0;
  received_.insert(received_.end(), bytes.begin(), bytes.end());
}

std::unique_ptr<QxNetMessageBase> FrameCutter::Next() {
  while (!lost_) {
    const std::span<const std::uint8_t> left = std::span(received_).subspan(read_);
    WireReader head(left);
    const std::uint16_t typeId = head.Read_uint16("type id");
    if (head.Failed()) return nullptr;

    const MessageRegistry::Entry* type = registry_(typeId);
    const std::size_t size = !type ? 0 : type->fixedSize ? type->size : head.Read_uintv("length");
    if (!type) {
      Logger::Error("Received message with unrecognized ID: " + std::to_string(typeId));
      lost_ = true;
    } else if (size > MaximumBody) {
      Logger::Error("Received " + std::string(type->qualifiedName) + " of " + std::to_string(size) + " bytes");
      lost_ = true;
    }
    if (lost_ || head.Failed() || head.Left() < size) return nullptr;

    const std::size_t start = left.size() - head.Left();
    read_ += start + size;
    auto message = type->make();
    WireReader body(left.subspan(start, size));
    message->FromBinary(body);
    if (!body.Failed() && body.Left() == 0) return message;

    std::string fault = "Exception processing message: " + std::string(type->qualifiedName);
    if (body.Failed())
      fault.append(", ").append(body.FailedField());
    else
      fault += ", " + std::to_string(body.Left()) + " of " + std::to_string(size) + " bytes too many";
    Logger::Error(fault);
  }
  return nullptr;
}

void FrameCutter::Reset() {
  if (read_ < received_.size() && !lost_) Logger::Error("Received a packet that ends inside a message");
  received_.clear();
  read_ = 0;
  lost_ = false;
}

}  // namespace corvane
