// The program's dictionary: messages by code, form errors by number, the lists that forms offer.
#include "kt4/base/text.h"
#include "kt4/files/named_table.h"
#include "kt4/files/store_in_memory.h"
#include "kt4/platform/desktop.h"
#include "norvo/session/paths.h"
#include "norvo/session/session.h"

#include <algorithm>
#include <map>

namespace norvo {

// Finds texts by number in tables of one resource store and hands them out in UTF-8.
// LoadProgDict() has to succeed first: it opens the store and the four tables that stay open for
// messages, form errors, form warnings and actions. Other tables are opened for one call and
// unloaded again, but a list that common_list() has read, or set_common_list() has given, stays in
// a map that answers from then on.
SRResFile veltosrb;

static constexpr Code text_table = id("cstr");

static ATTable messages;
static ATTable form_errors;
static ATTable form_warnings;
static ATTable actions;
static std::map<Code, std::vector<std::string>> rebuilt_lists;

static Result open_table(Code name, ATTable& table)
{
    return ATLoad(table, veltosrb, text_table, static_cast<std::int32_t>(name));
}

// A dictionary that lies elsewhere can be pointed out.
static Result open_dictionary()
{
    const Result opened = open_own_store(veltosrb, resource_file("NorvoDic.vdic"));
    // Only a missing store leads to the question; every other result, success or failure, goes
    // back as it is.
    if (opened != file_error::not_found)
        return opened;
    const auto chosen = platform::ask_open_file(
        "Scegli un Dizionario dati:", {"Dizionario dati di Norvo", {".vdic"}}, program_folder());
    return chosen ? SROpenResFile(veltosrb, *chosen, store_flag::read) : opened;
}

Result LoadProgDict()
{
    if (const Result opened = open_dictionary(); opened < 0)
        return opened;
    const struct {
        Code name;
        ATTable* table;
    } tables[] = {{id("VARS"), &messages}, {id("FMER"), &form_errors}, {id("FMWA"), &form_warnings},
        {id("ACTS"), &actions}};
    for (const auto& [name, table] : tables) {
        if (const Result opened = open_table(name, *table); opened < 0)
            return opened;
    }
    return 0;
}

std::string MGetString(Code text)
{
    const std::string_view found = ATGet(messages, static_cast<std::int32_t>(text));
    if (found.empty())
        Kt2Err(not_found, id("CSTR"), code_text(text), 0);
    return to_utf8(found);
}

// Each value in turn takes the place of the next % and the character after it, whatever that
// character is. The search goes on behind the inserted value, so a % in it isn't filled: "%1 di
// %2" with "5%" and "20" becomes "5% di %2", then "5% di 20".
std::string MGetString(Code text, std::initializer_list<std::string_view> values)
{
    std::string message = MGetString(text);
    std::size_t from = 0;
    for (const std::string_view value : values) {
        const std::size_t place = message.find('%', from);
        if (place == std::string::npos || place + 1 == message.size())
            break;
        message.replace(place, 2, value);
        from = place + value.size();
    }
    return message;
}

std::string dictionary_text(Code table, Code entry)
{
    ATTable entries;
    if (open_table(table, entries) < 0)
        return {};
    std::string text = to_utf8(ATGet(entries, static_cast<std::int32_t>(entry)));
    ATUnload(entries);
    return text;
}

// Codes are negative, and the entry's number is what lies beyond the base: a refusal of -2005 is
// entry 5, a warning of -4012 is entry 12. Other codes give an empty text.
std::string form_error_text(std::int32_t code)
{
    if (refuses(code))
        return to_utf8(ATGet(form_errors, -code - 2000));
    if (warns(code))
        return to_utf8(ATGet(form_warnings, -code - 4000));
    return {};
}

std::string action_name(Code action)
{
    return to_utf8(ATGet(actions, static_cast<std::int32_t>(action)));
}

std::vector<Code> actions_in_order()
{
    std::vector<Code> codes;
    for (std::int32_t place = 1; place <= ATGetNumOfEntries(actions); ++place)
        codes.push_back(static_cast<Code>(ATGetName(actions, place)));
    std::ranges::sort(
        codes, {}, [](Code code) { return folded(ATGet(actions, static_cast<std::int32_t>(code))); });
    return codes;
}

std::vector<std::string> common_list(Code list)
{
    if (const auto rebuilt = rebuilt_lists.find(list); rebuilt != rebuilt_lists.end())
        return rebuilt->second;
    ATTable table;
    std::vector<std::string> texts;
    // A table that can't be opened gives an empty list that isn't kept, so the next call tries
    // again.
    if (open_table(list, table) < 0)
        return texts;
    for (std::int32_t place = 1; place <= ATGetNumOfEntries(table); ++place)
        texts.push_back(to_utf8(ATGet(table, place)));
    ATUnload(table);
    return rebuilt_lists[list] = texts;
}

void set_common_list(Code list, std::vector<std::string> texts)
{
    rebuilt_lists[list] = std::move(texts);
}

}
