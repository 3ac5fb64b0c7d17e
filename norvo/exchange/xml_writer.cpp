/*
 * Builds an indented UTF-8 document in memory with libxml2's text writer. The constructor starts
 * the document, an Element opens and closes its tag with its own lifetime, and finish() hands over
 * the text. Each step goes through State::call(), which skips everything after the first failure,
 * so a caller need only look at the result of finish(). That call comes last, because it frees the
 * writer.
 */
#include "norvo/exchange/xml_writer.h"

#include <libxml/xmlwriter.h>

namespace norvo {

struct XmlWriter::State {
    // Declared before the writer, and so destroyed after it, as the writer still flushes into the
    // buffer when it is freed.
    std::unique_ptr<xmlBuffer, decltype(&xmlBufferFree)> buffer {xmlBufferCreate(), xmlBufferFree};
    std::unique_ptr<xmlTextWriter, decltype(&xmlFreeTextWriter)> writer {
        xmlNewTextWriterMemory(buffer.get(), 0), xmlFreeTextWriter};
    bool failed = false;

    template <class... Arguments> void call(auto function, Arguments... arguments)
    {
        failed = failed || !writer || function(writer.get(), arguments...) < 0;
    }
};

static const xmlChar* bytes_of(const char* text)
{
    return reinterpret_cast<const xmlChar*>(text);
}

XmlWriter::XmlWriter()
    : state(std::make_unique<State>())
{
    state->call(xmlTextWriterSetIndentString, bytes_of("\t"));
    state->call(xmlTextWriterSetIndent, 1);
    state->call(xmlTextWriterStartDocument, nullptr, "UTF-8", nullptr);
}

XmlWriter::~XmlWriter() = default;

XmlWriter::Element::Element(XmlWriter& writer, const char* name)
    : writer(writer)
{
    writer.state->call(xmlTextWriterStartElement, bytes_of(name));
}

XmlWriter::Element::~Element()
{
    writer.state->call(xmlTextWriterEndElement);
}

void XmlWriter::attribute(const char* name, const std::string& value)
{
    state->call(xmlTextWriterWriteAttribute, bytes_of(name), bytes_of(value.c_str()));
}

void XmlWriter::text(const char* name, const std::string& value)
{
    state->call(xmlTextWriterWriteElement, bytes_of(name), bytes_of(value.c_str()));
}

Result XmlWriter::finish(std::string& document)
{
    state->call(xmlTextWriterEndDocument);
    // Freeing the writer brings the last of its output into the buffer, which is read below.
    state->writer.reset();
    if (state->failed)
        return out_of_memory;
    document = reinterpret_cast<const char*>(xmlBufferContent(state->buffer.get()));
    return 0;
}

}
