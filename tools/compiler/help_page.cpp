/*
 * Builds a help page as one HTML string: title, paragraphs, the hints of the fields, closing
 * links. Text from the source passes through escaped, so a '<' in it shows as a character.
 */
#include "tools/compiler/help_page.h"

namespace compiler {

static std::string escaped(std::string_view text)
{
    std::string result;
    for (const char c : text)
        result += c == '&' ? "&amp;" : c == '<' ? "&lt;" : c == '>' ? "&gt;" : std::string(1, c);
    return result;
}

static std::string hints(std::span<const Field> fields)
{
    std::string list;
    for (const Field& field : fields) {
        // A hint ends before the first '$$', or is the whole help when there is none. If no field
        // gives one, the heading is left out too.
        const std::string hint = field.help.substr(0, field.help.find("$$"));
        if (!hint.empty() && !field.title.empty())
            list += "<p><b>" + escaped(field.title) + "</b>: " + escaped(hint) + "</p>\n";
    }
    return list.empty() ? list : "<h2>Campi</h2>\n" + list;
}

std::string help_page(const std::string& title, const Node& help, std::span<const Field> fields)
{
    std::string page = "<!DOCTYPE html>\n<html lang=\"it\">\n<meta charset=\"utf-8\">\n<title>Norvo - "
        + escaped(title) + "</title>\n<link rel=\"stylesheet\" href=\"../norvo.css\">\n<h1>" + escaped(title)
        + "</h1>\n";
    for (const Node& paragraph : help.is_list() ? help.list() : std::vector {help})
        page += "<p>" + escaped(paragraph.text()) + "</p>\n";
    return page + hints(fields)
        + "<p><a href=\"../CheCosa.html\">Elenchi e schede</a> · <a href=\"../Come.html\">Come si "
          "fa</a></p>\n";
}

}
