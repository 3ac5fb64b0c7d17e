/*
 * Works out from a purchase order and the firm's settings what the distributor has to be told:
 * order type, tender, carrier, kind of shipment and fixed texts for the rows. contract_terms fills
 * one DistributorTerms step by step, and the order of the steps counts: mark and agreement number
 * choose the contract, and the tender that results chooses the carrier. Values that a contract
 * can't do without are asked for with needed(), and the caller has to look afterwards whether any
 * was missing. The smaller functions answer single questions about types, prices, lots and days.
 */
#include "norvo/partners/distributor/contract_terms.h"

#include "kt4/base/format.h"
#include "norvo/exchange/plain_text.h"

#include <algorithm>
#include <array>

namespace norvo::distributor {

using rules::Dec;

// Orders of this type take their order type from remarks, marker or agreement; those of other
// types keep "OC".
static constexpr std::string_view type_with_contracts = "16";

bool is_distributors_type(std::string_view type)
{
    return type == "10" || type == "17" || type == type_with_contracts;
}

// "+OBG" in the remarks, or one of the contracts that the second company has.
bool is_second_companys(RecordView<DBAQ::Stored> order)
{
    const std::string remarks = order[DBAQ::remarks];
    // A plus settles the question without a look at the agreement: "+OBG" says yes, while "+OB"
    // says no even under agreement 5.
    if (remarks.starts_with('+'))
        return remarks.size() > 3 && remarks[3] == 'G';
    constexpr int last_of_row = 15;
    constexpr int one_more = 17;
    // 1 to 15 and 17 count; 16 lies between them and doesn't.
    const int number = agreement(order[DBAQ::agreement]).number;
    return (number >= 1 && number <= last_of_row) || number == one_more;
}

bool is_one_of(char mark, std::string_view marks)
{
    // 0 stands for no mark and so belongs to no set.
    return mark != 0 && marks.find(mark) != std::string_view::npos;
}

// "C#0001" gives '#'. "C10001" gives 0, because '1' is not in the list, and so does a code of one
// letter.
char contract_mark(std::string_view customer)
{
    return customer.size() > 1 && customer[0] == 'C' && is_one_of(customer[1], "#*+_%!>&:/$") ? customer[1]
                                                                                              : 0;
}

namespace {

// Later rules win over earlier ones.
struct MarkerRule {
    // What the order's marker must begin with. If empty, the text is itself a setting, looked up
    // under `tender`.
    std::string_view marker;
    std::string_view type;
    std::string_view tender = {};  // the agreed value with its name
};
struct AgreementRule {
    // Both ends belong to the range.
    int first, last;
    std::string_view type;
    bool names_tender = false;
    bool identifies_tender = false;
};

}

static constexpr std::array marker_rules = {
    MarkerRule {"STAMPANT", "OE"},
    MarkerRule {"CONSUMAB", "OE"},
    MarkerRule {"MUREN", "OA"},
    MarkerRule {"FUJITSU", "OA"},
    MarkerRule {"PC_MUREN", "OA"},
    MarkerRule {"", "OA", "ente"},  // whose marker is an agreed value too
    MarkerRule {"VRT2009", "ON", "vrt2009"},
};

// The ranges don't overlap, so at most one rule applies. Agreement 14 gives "OO", the tender from
// its code or from "ag14.gara", and the identifier from "ag14.cig"; 16 matches none.
static constexpr std::array agreement_rules = {
    AgreementRule {1, 2, "OD", true},
    AgreementRule {3, 4, "OG", true},
    AgreementRule {5, 5, "OY", true},
    AgreementRule {6, 7, "OM", false, true},
    AgreementRule {8, 8, "O9", true},
    AgreementRule {9, 9, "OF", true, true},
    AgreementRule {10, 10, "OY"},
    AgreementRule {11, 11, "OY", false, true},
    AgreementRule {12, 12, "OC", true, true},
    AgreementRule {13, 15, "OO", true, true},
};

static void take_contract(
    DistributorTerms& terms, std::string_view marker, const Sender& sender, FirmSettings& agreed)
{
    for (const MarkerRule& rule : marker_rules) {
        const std::string begins = rule.marker.empty() ? agreed.value(rule.tender) : std::string(rule.marker);
        // Every text begins with an empty one, so a setting that isn't there has to be passed over
        // or its rule would match any marker.
        if (begins.empty() || !marker.starts_with(begins))
            continue;
        terms.order_type = rule.type;
        if (!rule.tender.empty())
            terms.tender = first_letters(agreed.needed(std::string(rule.tender) + ".gara"), 14);
    }
    // Runs after the markers, so an agreement's order type replaces theirs, and its tender does
    // too where the rule names one.
    for (const AgreementRule& rule : agreement_rules) {
        if (terms.agreement_number < rule.first || terms.agreement_number > rule.last)
            continue;
        const std::string name = "ag" + std::to_string(terms.agreement_number);
        const std::string tender = agreement(terms.agreement).tender;
        terms.order_type = sender.other_firm && rule.type == "OG" ? "OM" : rule.type;
        // The tender within the agreement's code comes first; the setting is needed, and can be
        // missed, only without it.
        if (rule.names_tender)
            terms.tender = tender.empty() ? agreed.needed(name + ".gara") : tender;
        if (rule.identifies_tender)
            terms.tender_id = agreed.needed(name + ".cig");
    }
}

// One tender has carriers of its own.
static void take_carrier(DistributorTerms& terms, std::string_view carrier, const FirmSettings& agreed)
{
    constexpr std::size_t compared = 7;
    const std::string tender = agreed.value("ag13.gara");
    // Reads the tender that take_contract has left. Without the setting, or under another tender,
    // service and carrier stay empty.
    if (tender.empty() || first_letters(terms.tender, compared) != first_letters(tender, compared))
        return;
    const std::string express = agreed.value("corriere");
    const bool is_express = !express.empty() && carrier.starts_with(express);
    terms.carrier_service = is_express ? "C47" : "";
    terms.carrier = is_express ? "FN" : "FR";
}

// What one contract wants to read in every row, over its notes.
static std::vector<FixedText> texts_of_contract(FirmSettings& agreed)
{
    // Each text is cut so that it ends before the next place: 46 letters from 116 stop short of
    // 166.
    return {{64, "$"}, {65, "$"}, {66, first_letters(agreed.needed("appalto.cliente"), 20)},
        {116, first_letters(agreed.needed("appalto.titolo"), 46)},
        {166, first_letters(agreed.needed("appalto.lotto"), 7)},
        {216, first_letters(agreed.needed("appalto.contratto"), 14)},
        {266, first_letters(agreed.needed("appalto.pagamento"), 24)}, {316, "Fornitore :  Tolvanek S.p.a."}};
}

// Agreements 1 to 3 give "P" unless is_pc is set. Otherwise a mark or an explicit no to expenses
// gives "O"; a blank field is not a no and leaves "P".
static std::string shipment_of(const DistributorTerms& terms, RecordView<DBAQ::Stored> order, bool is_pc)
{
    const bool reserved = terms.agreement_number >= 1 && terms.agreement_number <= 3;
    const bool without_expenses = !order.blank(DBAQ::charges_expenses) && !order[DBAQ::charges_expenses];
    return is_pc || ((terms.mark != 0 || without_expenses) && !reserved) ? "O" : "P";
}

DistributorTerms contract_terms(RecordView<DBAQ::Stored> order, const Sender& sender, FirmSettings& agreed)
{
    const std::string marker = order[DBAQ::second_carrier_text];
    const std::string remarks = order[DBAQ::remarks];
    const bool is_pc = marker.starts_with("PC-VRT");
    DistributorTerms terms {
        .mark = contract_mark(order[DBAQ::destination]), .agreement = order[DBAQ::agreement]};
    terms.agreement_number = agreement(terms.agreement).number;
    terms.order_type = "OC";
    if (order[DBAQ::type] == type_with_contracts) {
        // "+OBG" gives "OB". This is a first value, which take_contract may replace for a customer
        // with a mark.
        terms.order_type = remarks.starts_with('+') ? first_letters(remarks.substr(1), 2) : "OB";
        if (terms.mark != 0)
            take_contract(terms, marker, sender, agreed);
    }
    take_carrier(terms, order[DBAQ::carrier_text], agreed);
    terms.shipment = shipment_of(terms, order, is_pc);
    terms.delivers_apart = is_pc || terms.mark == '#';
    const std::vector<std::string> marked = agreed.list("clienti_segnati");
    terms.marks_customer = std::ranges::count(marked, std::string(order[DBAQ::invoiced])) > 0;
    if (marker.starts_with("FUJITSU"))
        terms.dealer_site = agreed.needed("concessionario") + "001";
    // Replaced after agreement_number was read, so the number still belongs to the code that the
    // order names.
    if (terms.mark == '*')
        terms.agreement = agreed.needed("ag16");
    if (terms.mark == '_')
        terms.row_texts = texts_of_contract(agreed);
    return terms;
}

bool is_reserved_price(const DistributorTerms& terms, std::string_view article)
{
    // The listed articles are exempt even under agreements 1 to 3.
    const std::vector<std::string> others = FirmSettings(group).list("articoli_p");
    return terms.agreement_number >= 1 && terms.agreement_number <= 3 && !std::ranges::count(others, article);
}

bool names_lot(int agreement)
{
    return agreement >= 12 && agreement <= 15;
}

// Spreads the row's value over its pieces: 2 units at 30 that make 12 pieces give 60 / 12 = 5.
// With no pieces, or as many as units, the price stays as it is, which also avoids a division by
// zero.
Dec price_of_piece(RecordView<DBRA::Stored> row)
{
    const Dec pieces = row[DBRA::fiscal_quantity];
    const Dec quantity = row[DBRA::quantity].typed();
    const Dec price = row[DBRA::net_price].euro;
    if (pieces.sign() == 0 || pieces == quantity)
        return price;
    return price.times(quantity, 6).over(pieces, 4);
}

std::string day_text(DayNumber day)
{
    const CalendarDate date = calendar_date(day);
    // Day 0 gives ten blanks, as wide as a written date, so what follows keeps its column.
    return day == 0 ? std::string(10, ' ') : formatted("%02d/%02d/%04d", date.day, date.month, date.year);
}

}
