/*
 * Finds customers, orders and purchases by fields without keys. read() scans the files once and
 * keeps the ids with the few texts that are compared; a search then runs in memory and fetches
 * just the first record that fits, through first_of(). What changes on file after read() goes
 * unnoticed by the searches until the next one. The remaining functions look up articles for rows
 * to be sent and put findings into words.
 */
#include "norvo/partners/references.h"

#include "common/errors.h"
#include "common/partners.h"
#include "kt4/base/date.h"
#include "kt4/base/format.h"
#include "norvo/cards/card_files.h"
#include "norvo/orders/order.h"
#include "norvo/session/alerts.h"
#include "norvo/session/session.h"
#include "rules/evasion.h"

#include <algorithm>

namespace norvo {

// The common end of all searches: the count is the answer only if the first record could be read,
// otherwise the failure of that reading is. With a count of 0 the caller's `card` stays as it was.
template <class Of, class Card> static Result first_of(std::int32_t count, std::int32_t id, Card& card)
{
    if (count == 0)
        return 0;
    const auto found = record_by_id<Of>(id);
    card = found;
    return found.result.ok() ? Result(count) : found.result;
}

// May be called again, as it starts from an empty list. If the scan fails, the cards read up to
// then stay in the list, so the result has to be looked at before a search.
Result CustomerReferences::read()
{
    customers.clear();
    auto cards = scan(DBCF::by_code());
    for (const auto& card : cards)
        customers.push_back({card.id, card[any_card::deleted], card[DBCF::CFRI], card[DBCF::CFR3],
            card[DBCF::CFPI], card[DBCF::CFCA]});
    // Cards in use move to the front and otherwise keep the order of their codes. As find() gives
    // the first that fits, a deleted card is given only when no other fits, though it still
    // counts.
    std::ranges::stable_partition(customers, [](const Known& known) { return !known.is_deleted; });
    return cards.result();
}

Result CustomerReferences::find(
    std::initializer_list<std::pair<Text, std::string_view>> wanted, Record<DBCF::Stored>& customer) const
{
    if (std::ranges::any_of(wanted, [](const auto& condition) { return condition.second.empty(); }))
        return 0;  // a blank code is nobody's, though many cards have none
    std::int32_t count = 0;
    std::int32_t first = 0;
    for (const Known& known : customers) {
        // All conditions must hold at once, and texts are compared whole, so case and blanks
        // matter.
        const bool fits = std::ranges::all_of(
            wanted, [&](const auto& condition) { return known.*condition.first == condition.second; });
        // The count goes up with each card that fits, but the id is taken only at the first: cards
        // 7 and 9 give a count of 2 and id 7.
        if (fits && count++ == 0)
            first = known.id;
    }
    return first_of<DBCF::Stored>(count, first, customer);
}

Result CustomerReferences::get_cfdata_from_cfri(
    std::string_view reference, Record<DBCF::Stored>& customer) const
{
    return find({{&Known::reference, reference}}, customer);
}

Result CustomerReferences::get_cfdata_from_cfr3(
    std::string_view third_reference, Record<DBCF::Stored>& customer) const
{
    return find({{&Known::third_reference, third_reference}}, customer);
}

Result CustomerReferences::get_cfdata_from_cfri_cfca(
    std::string_view reference, std::string_view other_code, Record<DBCF::Stored>& customer) const
{
    return find({{&Known::reference, reference}, {&Known::other_code, other_code}}, customer);
}

Result CustomerReferences::get_cfdata_from_cfpi_cfca(
    std::string_view vat_number, std::string_view other_code, Record<DBCF::Stored>& customer) const
{
    return find({{&Known::vat_number, vat_number}, {&Known::other_code, other_code}}, customer);
}

Result CustomerReferences::get_cfdata_from_cfri_cfr3(
    std::string_view reference, std::string_view third_reference, Record<DBCF::Stored>& customer) const
{
    // The order of the two conditions makes no difference to what is found.
    return find({{&Known::third_reference, third_reference}, {&Known::reference, reference}}, customer);
}

// ---- Orders

Result LinkedOrders::read()
{
    orders.clear();
    purchases.clear();
    auto sold = scan(DBOR::by_internal_number());
    // Orders without a purchase behind them give 0 here and are passed over, so 0 is never a key
    // of the map.
    for (const auto& order : sold)
        if (const std::int32_t purchase = purchase_behind(order))
            orders.emplace(purchase, order.id);
    // Leaves `purchases` empty, as the second scan hasn't begun.
    if (!sold.result().ok())
        return sold.result();
    auto bought = scan(DBAQ::by_internal_number());
    for (const auto& purchase : bought)
        if (!purchase.blank(DBAQ::carrier_text))
            purchases.emplace_back(purchase[DBAQ::carrier_text], purchase.id);
    return bought.result();
}

Result LinkedOrders::get_ordata_from_orf2(std::int32_t purchase, Filed<DBOR::Stored>& order) const
{
    // Equal keys stay in the order they were put in, so the first is the order that the scan by
    // internal number met first.
    const auto [first, last] = orders.equal_range(purchase);
    const auto count = static_cast<std::int32_t>(std::distance(first, last));
    // With no match `first` may be the end of the map and must not be read, hence the 0.
    return first_of<DBOR::Stored>(count, count ? first->second : 0, order);
}

Result LinkedOrders::get_aqdata_from_aqvt(std::string_view carrier, Filed<DBAQ::Stored>& purchase) const
{
    // The text on file may go on after `carrier`: "AB" finds "AB 12" but not "XAB".
    const auto fits = [&](const auto& known) { return known.first.starts_with(carrier); };
    const auto first = std::ranges::find_if(purchases, fits);
    const auto count = static_cast<std::int32_t>(std::ranges::count_if(purchases, fits));
    return first_of<DBAQ::Stored>(count, count ? first->second : 0, purchase);
}

Found<DBMG::Stored> article_to_send(const std::string& code, std::size_t place, SentFile& sent)
{
    // A row that names no article is answered as not found, but isn't listed as left out, since
    // nothing is lacking.
    if (!rules::names_article(code))
        return {{}, database::code::key_not_found};
    const auto article = find_record(DBMG::by_code(code));
    // People count rows from 1, so place 0 is told as row 1.
    if (article.missing())
        sent.left_out.push_back(MGetString(text_id::EDSA, {std::to_string(place + 1), code}));
    return article;
}

static std::string deletion_in_words(const std::string& code, bool is_deleted)
{
    // The empty text is the sign for callers that there is nothing to tell.
    return is_deleted ? code + ": " + failure_in_words(refusal::code_deleted) : std::string();
}

std::string deletion_in_words(RecordView<DBMG::Stored> article)
{
    return deletion_in_words(article[DBMG::MGCD], article[any_card::deleted]);
}

std::string deletion_in_words(RecordView<DBCF::Stored> customer)
{
    return deletion_in_words(customer[DBCF::CFCD], customer[any_card::deleted]);
}

std::string twin_in_words(const std::string& number, RecordView<DBOR::Stored> known)
{
    return MGetString(text_id::EDOT,
        {number, std::to_string(known[DBOR::internal_number]),
            date_text(known[DBOR::date], date_form::separators)});
}

std::string create_xmlpos_string(std::string_view order, std::string_view item)
{
    // Both parts are padded and cut to fixed widths, 10 and 5, so the result has 25 characters
    // whatever comes in. Order "123" is followed by seven blanks, and item "0000123" becomes
    // "00001". Texts made here can therefore be compared with each other.
    return formatted("XML %-10.10s POS: %-5.5s", order, item);
}

}
