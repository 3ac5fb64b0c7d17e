// The lists that forms offer and that live in the company's own tables.
#include "database/client.h"
#include "norvo/cards/card.h"
#include "norvo/session/field_text.h"
#include "records/TBMA.h"
#include "records/TBRV.h"
#include "records/TBTD.h"
#include "records/TBUT.h"

namespace norvo {

namespace {

struct TableList {
    Code list;
    Code table;
    Field code;  // without one the description stands alone
    Field description;
    int first_kind = 0;  // of document types; 0 = all records
    int last_kind = 0;
};

constexpr Field no_code {};

constexpr TableList lists[] = {
    {id("lazi"), id("TBUT"), no_code, TBUT::UTDE},
    {id("lmag"), id("TBMA"), TBMA::MACD, TBMA::MADE},
    {id("lrgv"), id("TBRV"), TBRV::RVCD, TBRV::RVDE},
    {id("l_td"), id("TBTD"), TBTD::TDCD, TBTD::TDDE, 1, 7},
    {id("l_to"), id("TBTD"), TBTD::TDCD, TBTD::TDDE, 9, 9},
    {id("l_ta"), id("TBTD"), TBTD::TDCD, TBTD::TDDE, 10, 10},
    {id("l_tp"), id("TBTD"), TBTD::TDCD, TBTD::TDDE, 8, 8},
};

}

static std::vector<std::string> texts_of(const TableList& list, std::int32_t record_length)
{
    std::vector<std::string> texts;
    std::vector<std::byte> record(static_cast<std::size_t>(record_length));
    const auto text = [&record](const Field& field) {
        return to_utf8(stored_text(field.in(std::span<const std::byte>(record))));
    };
    const Result scan = ZRTScanOpen(list.table, 1);
    while (scan > 0 && ZRTScanNext(list.table, scan, record) >= 0) {
        const int kind = list.first_kind
            ? load_little<std::int16_t>(TBTD::TDTI.in(std::span<const std::byte>(record)).data())
            : 0;
        if (kind < list.first_kind || kind > list.last_kind)
            continue;
        const std::string code = list.code.length ? text(list.code) + ' ' : std::string();
        texts.push_back(code + text(list.description));
    }
    ZRTScanClose(scan);
    return texts;
}

void update_cmmn_lists()
{
    for (const TableList& list : lists) {
        if (const archinfo* table = getnamedarchinfo(list.table))
            set_common_list(list.list, texts_of(list, table->record_length));
    }
}

}
