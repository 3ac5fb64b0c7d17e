#include "kt4/devices/xml.h"

#include "kt4/files/file.h"

#include <libxml/parser.h>

XmlDocument Kt4xmlReadFile(const FileSpec& spec)
{
    Buffer content;
    if (const Result read = FAReadDatainDDS(content, spec); !read.ok())
        return nullptr;
    const std::string_view text = dds_text(content);
    constexpr int options = XML_PARSE_NONET | XML_PARSE_NOERROR | XML_PARSE_NOWARNING;
    XmlDocument document(
        xmlReadMemory(text.data(), static_cast<int>(text.size()), nullptr, nullptr, options));
    const bool defines_entities = document && document->intSubset && document->intSubset->entities;
    return defines_entities ? nullptr : std::move(document);
}

void Kt4xmlFreeDoc(XmlDocument& document)
{
    document.reset();
}

xmlNode* Kt4xmlDocGetRootElement(const XmlDocument& document)
{
    return xmlDocGetRootElement(document.get());
}

std::string Kt4xmlNodeListGetString(const XmlDocument& document, const xmlNode* list, XmlEntities entities)
{
    xmlChar* const text
        = xmlNodeListGetString(document.get(), list, entities == XmlEntities::replaced ? 1 : 0);
    std::string copy = text ? reinterpret_cast<const char*>(text) : "";
    xmlFree(text);
    return copy;
}

void Kt4xmlCleanupParser() { }
