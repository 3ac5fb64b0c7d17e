// The lists that forms offer and that live in the company's own tables.
#include "norvo/cards/common_lists.h"
#include "database/client.h"
#include "database/network/traffic.h"
#include "database/records.h"
#include "norvo/cards/card.h"
#include "norvo/session/company_data.h"
#include "norvo/session/company_records.h"
#include "norvo/session/field_text.h"
#include "norvo/session/records.h"
#include "norvo/session/status.h"
#include "records/TBMA.h"
#include "records/TBRV.h"
#include "records/TBTD.h"
#include "records/TBUT.h"

#include <map>

namespace norvo {

namespace {

// Ties one list of the forms to the table that fills it. Both ends of the range of kinds belong to
// it; with 0 and 0 the record's kind isn't read.
struct TableList {
    Code list;
    Code table;
    Field code;  // without one the description stands alone
    Field description;
    int first_kind = 0;  // of document types; 0 = all records
    int last_kind = 0;
};

constexpr Field no_code {};

// One table of document types feeds four lists, split by kind: 1 to 7, 9, 10 and 8. No kind stands
// in two of them.
constexpr TableList lists[] = {
    {id("lazi"), id("TBUT"), no_code, TBUT::UTDE},
    {id("lmag"), id("TBMA"), TBMA::MACD, TBMA::MADE},
    {id("lrgv"), id("TBRV"), TBRV::RVCD, TBRV::description},
    {id("l_td"), id("TBTD"), TBTD::TDCD, TBTD::TDDE, 1, 7},
    {id("l_to"), id("TBTD"), TBTD::TDCD, TBTD::TDDE, 9, 9},
    {id("l_ta"), id("TBTD"), TBTD::TDCD, TBTD::TDDE, 10, 10},
    {id("l_tp"), id("TBTD"), TBTD::TDCD, TBTD::TDDE, 8, 8},
};

}

using Record = std::vector<std::byte>;

// Each at its place in the table. One that can't be read is empty.
static std::vector<Record> records_of(const archinfo& table)
{
    const database::NamesDamage told_in_the_list;
    std::vector<Record> records;
    Record record(static_cast<std::size_t>(table.record_length));
    database::Walk walk(table.code, 1);
    while (walk.next(record))
        records.push_back(record);
    // Reading in key order stops at damage. Any other end returns what has been read so far.
    if (walk.result() != database::code::archive_damaged)
        return records;
    KeyEntry entry;
    // The rest is fetched one by one by its place: if 6 of 10 records were read, places 7 to 10
    // follow. One that fails leaves an empty record, so those after it keep their places.
    for (int place = static_cast<int>(records.size()) + 1; place <= get_num_in_file(table.code); ++place)
        records.push_back(ZRTGetData(table.code, 1, data_nth, place, entry, record).ok() ? record : Record());
    return records;
}

static std::vector<std::string> texts_of(const TableList& list, const std::vector<Record>& records)
{
    std::vector<std::string> texts;
    for (const Record& record : records) {
        // Forms refer to an entry by its place, so a damaged record in an unfiltered list gets a
        // text of its own; left out, it would shift all later entries. In a list by kind it is
        // skipped, as its kind can't be read.
        if (record.empty() && list.first_kind == 0)
            texts.push_back(MGetString(id("DAMR")));
        if (record.empty())
            continue;
        const std::span<const std::byte> bytes = record;
        const int kind = list.first_kind ? RecordView<TBTD::Stored>(bytes)[TBTD::TDTI] : 0;
        if (kind < list.first_kind || kind > list.last_kind)
            continue;
        // The code comes first, followed by a blank. `from_code2tdref()` and `from_tdref2code()`
        // rely on it standing at the start.
        const std::string code
            = list.code.length ? to_utf8(stored_text(list.code.in(bytes))) + ' ' : std::string();
        texts.push_back(code + to_utf8(stored_text(list.description.in(bytes))));
    }
    return texts;
}

// The first one, or all four of a company that has several.
static std::vector<std::string> activities()
{
    const auto company = company_record();
    const std::size_t count = company[TBUT::UTAI] ? TBUT::UTC.size() : 1;
    std::vector<std::string> texts;
    for (std::size_t i = 0; i < count; ++i)
        texts.push_back(company[TBUT::UTC[i]] + ' ' + company[TBUT::UTA[i]]);
    return texts;
}

std::string list_entry(Code list, std::int32_t place)
{
    const auto texts = common_list(list);
    // Places count from 1; 0 or one past the end gives an empty text.
    return place >= 1 && place <= std::ssize(texts) ? texts[static_cast<std::size_t>(place) - 1]
                                                    : std::string();
}

void update_cmmn_lists()
{
    set_common_list(id("latt"), activities());
    // Keeps the records of a table for the lists that follow, so the document types are read once
    // for their four lists.
    std::map<Code, std::vector<Record>> tables;
    for (const TableList& list : lists) {
        const archinfo* table = getnamedarchinfo(list.table);
        // A list whose table isn't known keeps the entries it had.
        if (!table)
            continue;
        const auto [records, is_new] = tables.try_emplace(list.table);
        if (is_new)
            records->second = records_of(*table);
        set_common_list(list.list, texts_of(list, records->second));
    }
}

std::int32_t from_code2tdref(Code list, std::string_view code)
{
    const std::vector<std::string> texts = common_list(list);
    const std::string wanted = folded(from_utf8(code));
    // Compares the start of each text, without regard to what folding evens out, and takes the
    // first match. With "01 Alfa" and "02 Beta", the code "02" gives 2. An empty code matches the
    // first entry.
    const auto found = std::ranges::find_if(
        texts, [&](const std::string& text) { return folded(from_utf8(text)).starts_with(wanted); });
    return found == texts.end() ? not_found : static_cast<std::int32_t>(found - texts.begin()) + 1;
}

std::string from_tdref2code(Code list, std::int32_t place)
{
    constexpr std::size_t code_length = 2;
    const std::vector<std::string> texts = common_list(list);
    // The way back from a place to its code: with "01 Alfa" and "02 Beta", 2 gives "02". A place
    // outside the list gives two blanks, so the result still fills a code of two characters.
    return place < 1 || static_cast<std::size_t>(place) > texts.size()
        ? std::string(code_length, ' ')
        : texts[static_cast<std::size_t>(place) - 1].substr(0, code_length);
}

void table_changed(Code table)
{
    static constexpr Code offered[] = {id("TBUT"), id("TBMA"), id("TBRV"), id("TBTD")};
    ignore(read_status(), "open lists show a moment later what was written");
    // Comes before the lists are rebuilt, because `activities()` takes its texts from the company
    // record.
    if (table == id("TBUT") || table == id("TBVA"))
        ignore(follow_company_records(), "the old ones serve for a moment longer");
    // Changes to other tables leave the lists alone; these four are the ones they are read from.
    if (std::ranges::find(offered, table) != std::end(offered))
        update_cmmn_lists();
}

}
