/*
 * Reads and checks an order before it is written for a partner, and prepares its texts.
 * Read_sent_order comes first, since the other checks look at the card that it fills. Refusals
 * come back as a Result; the consent to send a draft stays in the caller's SentFile.
 */
#include "norvo/partners/distributor/sent_order.h"

#include "common/partners.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/prints/job.h"
#include "norvo/session/session.h"
#include "rules/exchange_rates.h"

#include <algorithm>

namespace norvo {

// One article is enough; an order without rows is refused too.
Result names_articles(const OrderOf<Buying>& order)
{
    const bool found = std::ranges::any_of(
        order.rows, [](const auto& row) { return rules::names_article(row.characters(DBRA::article)); });
    return found ? Result() : Result(refusal::order_without_articles);
}

template <class Side>
Result read_sent_order(std::int32_t card, OrderOf<Side>& order, SentFile& sent, Drafts drafts)
{
    const Result read = read_card(card, order);
    if (!read.ok() || order.head[Side::confirmed])
        return read;
    if (drafts == Drafts::refused)
        return refusal::order_is_draft;
    // Whoever has agreed once is not asked again with the same SentFile.
    if (sent.draft_is_agreed)
        return read;
    sent.draft_is_agreed = work_is_agreed(MGetString(text_id::PODR), "&Scrivi");
    return sent.draft_is_agreed ? read : Result(database::code::cancelled);
}
// The body stands here and not in the header, so another Side needs its own line.
template Result read_sent_order<Buying>(std::int32_t, OrderOf<Buying>&, SentFile&, Drafts);
template Result read_sent_order<Selling>(std::int32_t, OrderOf<Selling>&, SentFile&, Drafts);

Result prices_are_in_euro(RecordView<DBAQ::Stored> order)
{
    return rules::is_foreign(order[DBAQ::currency]) ? Result(refusal::file_needs_euro) : Result();
}

std::string row_in_words(std::size_t place, std::string_view article)
{
    return MGetString(text_id::EDRA, {std::to_string(place + 1), std::string(article)});
}

std::string in_single_bytes(std::string_view text)
{
    // Converted first, so that the blanks replace single bytes.
    std::string bytes = from_utf8(text);
    std::ranges::replace_if(bytes, kt2iscntrl, ' ');
    return bytes;
}

}
