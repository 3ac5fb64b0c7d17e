// Steps for a supplier whose web service runs on this machine.
#include "tests/drive/steps.h"
#include "tests/drive/story.h"
#include "tests/partners/placed_records.h"
#include "tests/partners/supplier_server.h"

#include <algorithm>

namespace drive {

// It stays for the whole story.
static const SupplierServer& service()
{
    static const SupplierServer server;
    return server;
}

// "INDEX: C00001,…": what he answers; `;` ends a line and `|` is a tab.
static void put_answer(Story&, const Line& line)
{
    std::string text = line.value;
    std::ranges::replace(text, '|', '\t');
    std::ranges::replace(text, ';', '\n');
    service().has(line.label, text);
}

static void put_records(Story&, const Line& line)
{
    service().has(line.label, placed_records(line.value));
}

static const Steps steps {
    {"fill the supplier", [](Story& story, const Line& line) { story.fill(line.rest, service().host); }},
    {"supplier has", put_answer},
    {"supplier has records", put_records},
};

}
