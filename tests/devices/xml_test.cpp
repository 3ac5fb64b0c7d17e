/*
 * Checks that XML files are either read completely or give no document. Each text is first written
 * to a scratch file, since reading starts from a path. Broken texts, entities that expand others
 * and entities that fetch files have to fail, while a mere reference to an outside DTD may not.
 */
#include "kt4/devices/xml.h"

#include "kt4/files/replace.h"
#include "tests/files/scratch.h"

#include <gtest/gtest.h>

class Xml : public testing::Test {
protected:
    XmlDocument read(std::string_view text)
    {
        EXPECT_GE(replace_file(path, std::as_bytes(std::span(text))), 0);
        return Kt4xmlReadFile(path);
    }

    Scratch scratch;
    std::string path = scratch / "order.xml";
};

TEST_F(Xml, a_document_is_read_whole)
{
    // \xE9 is é in ISO-8859-1; the text comes back as UTF-8 with &amp; resolved.
    std::string text
        = "<?xml version=\"1.0\" encoding=\"ISO-8859-1\"?><order><note>Perch\xE9 &amp; come</note>";
    for (int i = 0; i < 100'000; ++i)
        text += "<row>1</row>";
    const XmlDocument document = read(text + "</order>");
    ASSERT_TRUE(document);
    const xmlNode* const order = Kt4xmlDocGetRootElement(document);
    EXPECT_EQ(Kt4xmlNodeListGetString(document, order->children->children), "Perché & come");
    // The 100,000 rows and the note.
    EXPECT_EQ(xmlChildElementCount(const_cast<xmlNode*>(order)), 100'001u);
}

TEST_F(Xml, what_is_no_sound_document_gives_none)
{
    // The file really exists, so the entity that names it can't fail just for want of a file.
    const std::string secret = scratch / "secret";
    ASSERT_GE(replace_file(secret, std::as_bytes(std::span(std::string_view("password")))), 0);
    // The length 16 in the fourth case keeps the zero byte, at which a plain literal would end.
    const std::string cases[] = {
        "",
        "<order>",
        "<order></row>",
        std::string("<order>\0</order>", 16),
        "<!DOCTYPE a [<!ENTITY b \"xx\"><!ENTITY c \"&b;&b;\">]><a>&c;</a>",
        "<!DOCTYPE a [<!ENTITY b SYSTEM \"file://" + secret + "\">]><a>&b;</a>",
    };
    for (const std::string& text : cases)
        EXPECT_FALSE(read(text)) << text;
    EXPECT_FALSE(Kt4xmlReadFile(scratch / "none.xml"));
    // Nothing needs to answer at that address: the text is read without its DTD.
    const XmlDocument outside = read("<!DOCTYPE a SYSTEM \"http://127.0.0.1:1/a.dtd\"><a>b</a>");
    ASSERT_TRUE(outside);
    EXPECT_EQ(Kt4xmlNodeListGetString(outside, Kt4xmlDocGetRootElement(outside)->children), "b");
}
