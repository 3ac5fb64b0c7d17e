/*
 * Turns the distributor's way of naming and arranging goods into the firm's own. AgreedGoods holds
 * what was agreed and answers which purchase orders he serves, which article a code of his means
 * and which rows an article brings along. DistributorCustoms keeps only a reference to it, so the
 * goods must outlive the customs. For a note, customers_row finds the place in the customer's
 * order, begin_rows and follow_row add to the document, and closing words the journal's line.
 */
#include "norvo/partners/deliveries/distributor_goods.h"

#include "common/deliveries.h"
#include "database/records.h"
#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "norvo/partners/distributor/contract_terms.h"
#include "norvo/session/session.h"
#include "norvo/trade/trade_rows.h"

#include <algorithm>

namespace norvo::distributor {

// "TAZ=TAZZA, MAC=MACINA"
static std::map<std::string, std::string> pairs_in(const std::vector<std::string>& list)
{
    // Keys are kept in capitals and values as they were typed. An item without a sign is dropped,
    // and of two with the same key the first stays, as emplace replaces nothing.
    std::map<std::string, std::string> pairs;
    for (const std::string& item : list)
        if (const std::size_t sign = item.find('='); sign != item.npos)
            pairs.emplace(utf8_to_capitals(trim(item.substr(0, sign))), trim(item.substr(sign + 1)));
    return pairs;
}

// Members are built in the order of their declaration, so `agreed` has to stay declared ahead of
// those that read from it here.
AgreedGoods::AgreedGoods()
    : agreement(agreed.value("accordo"))
    , accessory(utf8_to_capitals(agreed.value("accessorio")))
    , codes(pairs_in(agreed.list("codici")))
    , suffixes(pairs_in(agreed.list("suffissi")))
    , warranties(pairs_in(agreed.list("garanzie")))
    , servers(agreed.list("server"))
    , accessory_customers(agreed.list("accessorio.clienti"))
{
}

bool AgreedGoods::serves(RecordView<DBAQ::Stored> purchase) const
{
    // Without the test for an empty setting, a firm that has no such agreement would serve each
    // purchase whose own is blank.
    return contract_mark(purchase[DBAQ::destination]) != 0
        || (!agreement.empty() && purchase[DBAQ::agreement] == agreement);
}

static bool has_numbers_with_suffix(std::int32_t purchase)
{
    return purchase >= 30001 && purchase <= 39998;
}

Found<DBMG::Stored> AgreedGoods::find(std::string code, RecordView<DBAQ::Stored> purchase) const
{
    const auto is_of = [&](const std::string& customer) {
        return purchase[DBAQ::invoiced] == customer || purchase[DBAQ::destination] == customer;
    };
    // For these customers the accessory is an article of its own, taken at once by our code,
    // whether or not the purchase has it.
    if (is_accessory(code) && std::ranges::any_of(accessory_customers, is_of))
        return find_record(DBMG::by_code(agreed.value("accessorio.articolo")));
    // A suffix goes before a replacement, but only for purchases numbered 30001 to 39998; with
    // another number the same code is still sought among the replacements. The suffix is added to
    // the code as he wrote it. With "TAZ=TAZZA" among the codes, "taz" becomes TAZZA.
    if (const auto suffix = suffixes.find(utf8_to_capitals(code));
        suffix != suffixes.end() && has_numbers_with_suffix(purchase[DBAQ::number]))
        code += suffix->second;
    else if (const auto ours = codes.find(utf8_to_capitals(code)); ours != codes.end())
        code = ours->second;
    return code.empty() ? Found<DBMG::Stored> {{}, database::code::key_not_found}
                        : ordered_article<Buying>(
                            as_on_file(DBMG::by_alternative_code, code), purchase[DBAQ::internal_number]);
}

bool AgreedGoods::has_suffix(std::string_view code) const
{
    return std::ranges::any_of(suffixes, [&](const auto& pair) { return pair.first + pair.second == code; });
}

const std::string* AgreedGoods::warranty_of(const std::string& article) const
{
    const auto found = warranties.find(article);
    return found == warranties.end() ? nullptr : &found->second;
}

std::vector<std::string> AgreedGoods::texts_of_server(const std::string& article) const
{
    if (!std::ranges::count(servers, article))
        return {};
    // Both places are filled even when a text is empty, so a server counts for two rows in
    // rows_that_follow.
    return {agreed.value("servizi." + article), agreed.value("licenze." + article)};
}

std::string AgreedGoods::missing_for_server(const std::string& article) const
{
    // A copy, because needed() notes what it doesn't find and `agreed` is const.
    FirmSettings needed = agreed;
    if (std::ranges::count(servers, article))
        for (const char* const text : {"servizi.", "licenze."})
            needed.needed(text + article);
    return needed.missing();
}

std::string year_of(DayNumber date)
{
    return formatted("%02d", calendar_date(date).year % 100);
}

// ---- The rows

int DistributorCustoms::rows_that_follow(const std::string& article) const
{
    return static_cast<int>(goods.texts_of_server(article).size()) + (goods.warranty_of(article) ? 1 : 0);
}

// The customer's order has rows that the purchase lacks, or each of its articles twice.
int DistributorCustoms::customers_row(
    const TakenRow<Buying>& bought, std::span<const TakenRow<Selling>> sold) const
{
    const int row = static_cast<int>(bought.place + 1);
    const char mark = contract_mark(bought.order->head[DBAQ::destination]);
    // Under this mark row 2 of the purchase is row 2 of the customer's order, row 3 is row 4 and
    // row 4 is row 6. An article with a suffix goes on to the count below instead.
    if (mark == '*') {
        const auto article = find_record(DBMG::by_code(bought.row()[DBRA::article]));
        if (!goods.has_suffix(std::string(article[DBMG::alternative_code])))
            return 2 * row - 2;
    }
    if (mark == '>')
        return row > 2 ? row + 1 : row;
    // Goods sold for other rows push this one down by what their articles bring along. After a
    // server with a warranty in row 1, which brings 3, row 2 is expected at 5. Goods of the same
    // purchase row don't push one another.
    int more = 0;
    for (const TakenRow<Selling>& before : sold)
        if (before.line->row != bought.line->row)
            more += rows_that_follow(before.row()[DBRO::article]);
    return row + more;
}

void DistributorCustoms::begin_rows(const OrderOf<Selling>& order, Document& document) const
{
    // Only descriptions at the very top are taken, and min() keeps first() within an order of
    // fewer rows.
    constexpr std::size_t most = 4;
    DocumentTrade trade(document);
    for (const auto& row : std::span(order.rows).first(std::min(most, order.rows.size()))) {
        if (!rules::is_description(row[DBRO::article]))
            break;
        document.rows.push_back(move_dbro_to_dbri(row, row[DBRO::quantity], trade));
    }
}

static void describe(Document& document, std::string_view text)
{
    make_description({document_fields.row, document.rows.emplace_back().bytes()}, text);
}

bool DistributorCustoms::do_add_righe_in_kpz_stuff(
    const TakenRow<Selling>& taken, Document& document, std::vector<std::string>& findings) const
{
    const std::string article = taken.row()[DBRO::article];
    // Asked before anything is added, so that a server without its texts gets none of its rows.
    if (const std::string missing = goods.missing_for_server(article); !missing.empty()) {
        findings.push_back(taken.line->said() + MGetString(text_id::DLSV, {missing}));
        return false;
    }
    for (const std::string& text : goods.texts_of_server(article))
        describe(document, text);
    if (const std::string reference = taken.row()[DBRO::reference]; reference.starts_with("XML ")) {
        describe(document, reference);
        return true;
    }
    const std::string* const warranty = goods.warranty_of(article);
    if (!warranty)
        return true;
    const std::size_t next = taken.place + 1;
    const bool is_there = next < taken.order->rows.size();
    if (is_there && taken.order->rows[next][DBRO::article] == *warranty) {
        // The warranty goes out for as many pieces as the article did, whatever its own row
        // ordered.
        const auto& row = taken.order->rows[next];
        DocumentTrade trade(document);
        document.rows.push_back(
            move_dbro_to_dbri(row, rules::unit_of<Selling>(row).holding(taken.pieces), trade));
        return true;
    }
    // `place` counts from 0 and the message from 1: for goods in row 3, place 2, the warranty is
    // missed in row 4.
    findings.push_back(taken.line->record
        + formatted(" orni %d (riga %s) - num_riga_or %d ", taken.order->head[DBOR::internal_number],
            taken.line->row_text, static_cast<int>(next + 1))
        + (is_there ? "CODICE DISCORDANTE" : "RIGA EST.GAR NON TROVATA"));
    return false;
}

std::string DistributorCustoms::chiudi_ddt_kolbrand(const DeliveryNote& note, const MatchedNote& matched)
{
    // The total is of the note's lines, not of the document's rows. A reference that doesn't begin
    // with digits gives 0.
    const int lines = static_cast<int>(note.lines.size());
    const int number = std::atoi(note.reference.c_str());
    return matched.errors == 0
        ? formatted("############# fine ddt %d (%d) - totale %d recs - tutto OK #############", number,
            note.number, lines)
        : formatted("************* fine ddt %d (%d) - ERRORI = %d - %s - totale %d recs  *************",
            number, note.number, matched.errors, matched.reason, lines);
}

}
