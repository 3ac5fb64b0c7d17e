// Reads an XML file into libxml2's tree, which its callers walk. Nothing outside of the file is fetched for
// it.
#pragma once

#include "kt4/files/path.h"

#include <libxml/tree.h>
#include <memory>
#include <string>

struct XmlCloser {
    void operator()(xmlDoc* document) const { xmlFreeDoc(document); }
};
using XmlDocument = std::unique_ptr<xmlDoc, XmlCloser>;

// None when the file can't be read, is no XML or defines entities of its own, which could grow without end.
XmlDocument Kt4xmlReadFile(const FileSpec& spec);
void Kt4xmlFreeDoc(XmlDocument& document);
xmlNode* Kt4xmlDocGetRootElement(const XmlDocument& document);
// The text of a node's children, in UTF-8.
enum class XmlEntities { kept, replaced };
std::string Kt4xmlNodeListGetString(
    const XmlDocument& document, const xmlNode* list, XmlEntities entities = XmlEntities::replaced);
// The parser's common state goes with the program: others may still be reading.
void Kt4xmlCleanupParser();
