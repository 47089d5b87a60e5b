/*
 * Checks the incremental XML reader: elements come out whole however the input is cut, survive
 * being written and read again, and bad input is refused for good. Append takes in text and throws
 * on errors, and Next hands over the finished children of the root until none is left. The root
 * itself stays open while its children are read.
 */
#include "net/XmlStream.h"

#include <gtest/gtest.h>

#include "foundation/Errors.h"

namespace corvane {
namespace {

TEST(XmlStream, ReturnsWholeElementsHoweverTheyArrive) {
  const std::string text =
      "<?xml version='1.0'?><s:stream xmlns='jabber:client' xmlns:s='streams' id='7'>\n"
      "<message to='a&amp;b'><body>1 &lt; 2, &#x263A;</body><x xmlns='other' y='z'><deep/></x></message> "
      "<s:end/></s:stream>";
  XmlStream stream;
  std::vector<XmlElement> elements;
  // Single bytes cut the text inside tags, attributes and character references, the places where a
  // reader could lose its state.
  for (const char byte : text) {
    stream.Append({&byte, 1});
    while (auto element = stream.Next()) elements.push_back(std::move(*element));
  }
  EXPECT_EQ(stream.Root()->Attribute("id"), "7");
  EXPECT_TRUE(stream.Ended());
  ASSERT_EQ(elements.size(), 2u);
  EXPECT_EQ(elements[0].TextOf("body"), "1 < 2, ☺");
  // deep declares no namespace of its own and inherits the one of x.
  EXPECT_EQ(elements[0].Find("x")->Find("deep", "other")->space, "other");
  EXPECT_EQ(elements[1].space, "streams");

  // Written elements are read back unchanged, except for characters that XML cannot hold.
  XmlElement message = elements[0];
  // XML cannot hold \x01 or the bytes EF BF BF, which are U+FFFF, so both disappear. The \r
  // survives only if it is written as a reference, because XML readers turn a plain \r\n into \n.
  message.text = "a\r\n\x01\xEF\xBF\xBF'\"b";
  message.Put("to", "\t<");
  // The first root has ended, so the stream must start afresh before it can take another one.
  stream.Restart();
  stream.Append("<s>" + message.ToXml());
  const auto again = stream.Next();
  ASSERT_TRUE(again);
  EXPECT_EQ(again->text, "a\r\n'\"b");
  EXPECT_EQ(again->Attribute("to"), "\t<");
  EXPECT_EQ(again->ToXml(), XmlElement(*again).ToXml());
  EXPECT_EQ(again->Find("x")->Attribute("y"), "z");
}

TEST(XmlStream, RefusesInvalidOrOversizedInput) {
  std::string deep;
  for (std::size_t i = 0; i <= XmlStream::MostLevels; ++i) deep += "<a>";
  // Two of the oversized cases never finish their text or attribute. They must fail in Append all
  // the same, or an endless element could fill the memory.
  const std::string cases[] = {
      "<!DOCTYPE s [<!ENTITY a 'aaaa'>]><s><b>&a;</b>",
      "<s><b>&a;</b>",
      "<s><b></c>",
      "<s>" + deep,
      "<s><b>" + std::string(XmlStream::MostBytes, 'x') + "</b>",
      "<s><b>" + std::string(XmlStream::MostBytes, 'x'),
      "<s><b a='" + std::string(XmlStream::MostBytes, 'x'),
      "<s><b>\xFF</b>",
  };
  for (const std::string& text : cases) {
    XmlStream stream;
    EXPECT_THROW(stream.Append(text), FormatError) << text.substr(0, 60);
    EXPECT_FALSE(stream.Next()) << text.substr(0, 60);
    // An error is final: even a well-formed element is refused afterwards.
    EXPECT_THROW(stream.Append("<c/>"), FormatError) << text.substr(0, 60);
  }
  XmlStream stream;  // the limit is for each element, not for all together
  stream.Append("<s>");
  // Together these are two and a half times MostBytes, and Next takes none of them away in
  // between.
  for (int i = 0; i < 5; ++i) stream.Append("<b>" + std::string(XmlStream::MostBytes / 2, 'x') + "</b>");
}

}  // namespace
}  // namespace corvane
