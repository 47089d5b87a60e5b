/*
 * Decodes the address book entries delivered by the device and keeps those with an email address.
 * A Reader consumes the bytes from front to back, so the reads in FromBytes must follow the order
 * of the format: ID, name, picture, then phones, emails and connections, each list after its
 * count. An incomplete entry throws and is skipped, while the others still load.
 */
#include "features/friends/Contacts.h"

#include "engine/device/Device.h"
#include "foundation/Errors.h"
#include "foundation/Logger.h"

namespace corvane {
namespace {

/// Reads 16-bit little-endian numbers and texts that start with their length.
class Reader {
 public:
  explicit Reader(std::string_view bytes) : bytes_(bytes) {}

  int Number() {
    const std::string_view two = Take(2);
    // The unsigned casts keep the sign of a byte such as 0xFF from spreading into the other bits.
    // The bytes 34 12 give 0x1234, and FF FF gives -1.
    return static_cast<std::int16_t>(static_cast<std::uint8_t>(two[0]) | static_cast<std::uint8_t>(two[1]) << 8);
  }
  std::string Text() {
    const int length = Number();
    if (length < 0) throw FormatError("Negative text length");
    return std::string(Take(static_cast<std::size_t>(length)));
  }
  // A negative length means no picture here, while Text throws for it.
  std::string Picture() { return std::string(Take(static_cast<std::size_t>(std::max(Number(), 0)))); }

 private:
  std::string_view Take(std::size_t count) {
    // substr would silently return fewer bytes, so the length is tested first.
    if (count > bytes_.size()) throw FormatError("Unexpected end of the contact");
    const std::string_view taken = bytes_.substr(0, count);
    bytes_.remove_prefix(count);
    return taken;
  }
  std::string_view bytes_;
};

}  // namespace

Contact Contact::FromBytes(std::string_view bytes) {
  Reader read(bytes);
  Contact contact;
  contact.Id = read.Text();
  contact.Name = read.Text();
  contact.Photo = read.Picture();
  for (int left = read.Number(); left > 0; --left) {
    Phone& phone = contact.Phones.emplace_back();
    phone.Number = read.Text();
    phone.Type = read.Text();
  }
  for (int left = read.Number(); left > 0; --left) {
    Email& email = contact.Emails.emplace_back();
    email.Address = read.Text();
    email.Type = read.Text();
  }
  for (int left = read.Number(); left > 0; --left) contact.Connections.push_back(read.Text());
  return contact;
}

bool Contacts::LoadContactList() {
  // Cleared before the access check, so that no old contacts remain when access is gone.
  EmailContactsList.clear();
  const auto& book = engine::Device::Current().contacts;
  if (!book) return false;
  for (const std::string& bytes : *book) try {
      if (Contact contact = Contact::FromBytes(bytes); !contact.Emails.empty())
        EmailContactsList.push_back(std::move(contact));
    } catch (const FormatError& error) {
      // Do not log personal data.
      Logger::Warning("Contacts.GetContact( ) fail", Logger::LocalAndRemote,
                      {{"error", error.what()}, {"len", std::to_string(bytes.size())}});
    }
  return true;
}

}  // namespace corvane
