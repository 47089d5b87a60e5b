/*
 * Runs ReadAddressBook over one text with two cards and a stray last line, then decodes the
 * returned byte records with Contact::FromBytes, so that reader and decoder must agree.
 */
#include "services/AddressBookStandIn.h"

#include <gtest/gtest.h>

#include "features/friends/Contacts.h"

namespace corvane {
namespace {

TEST(AddressBookStandInTest, ReadsContactsAsAPhoneWouldProvideThem) {
  // The name is folded: the first space of the next line marks the continuation, and the second
  // remains before "Fog".
  const auto book = ReadAddressBook(
      "BEGIN:VCARD\r\nVERSION:3.0\r\nUID:7\r\nFN:Ida\\, of the\r\n  Fog\r\nTEL;TYPE=CELL:+49 30 1\r\n"
      "item1.EMAIL;TYPE=home:ida@example.org\r\nEMAIL:ida@example.com\r\nEND:VCARD\r\n"
      "BEGIN:VCARD\nFN:Tam\nEND:VCARD\nnonsense");
  ASSERT_EQ(book.size(), 2u);
  const Contact ida = Contact::FromBytes(book[0]);
  EXPECT_EQ(ida.Id, "7");
  EXPECT_EQ(ida.Name, "Ida, of the Fog");
  ASSERT_EQ(ida.Phones.size(), 1u);
  EXPECT_EQ(ida.Phones[0].Type, "cell");
  ASSERT_EQ(ida.Emails.size(), 2u);
  EXPECT_EQ(ida.Emails[0].Address, "ida@example.org");
  EXPECT_EQ(ida.Emails[0].Type, "home");
  EXPECT_EQ(ida.Emails[1].Type, "");
  EXPECT_TRUE(Contact::FromBytes(book[1]).Emails.empty());
}

}  // namespace
}  // namespace corvane
