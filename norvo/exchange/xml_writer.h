// An XML text in memory, indented by tabs. Texts are UTF-8 without control characters.
//
//     XmlWriter xml;
//     {
//         const auto seat = xml.open("Sede");
//         xml.text("CAP", "42121");
//     }
//     return xml.finish(text);
#pragma once

#include "kt4/base/error.h"

#include <memory>
#include <string>

namespace norvo {

class XmlWriter {
public:
    XmlWriter();
    ~XmlWriter();

    // Open while it lives.
    class [[nodiscard]] Element {
    public:
        Element(XmlWriter& writer, const char* name);
        ~Element();
        Element(const Element&) = delete;
        Element& operator=(const Element&) = delete;

    private:
        XmlWriter& writer;
    };

    Element open(const char* name) { return {*this, name}; }
    void attribute(const char* name, const std::string& value);  // of the element just opened
    void text(const char* name, const std::string& value);       // a whole element

    Result finish(std::string& document);  // fails when any step has

private:
    struct State;
    const std::unique_ptr<State> state;
};

}
