/*
 * Reads, checks and writes whole cards through the engine, and walks through records by key. A
 * card travels as one run of bytes, its head and then its rows, with their lengths in the call's
 * header: send_card packs it and card_in unpacks the answer. After a check or a write the caller's
 * card is replaced by the one that the engine answered. A Walk holds one scan from its constructor
 * to its destructor.
 */
#include "database/records.h"

#include "database/card_header.h"
#include "database/engine_call.h"
#include "database/transaction.h"

namespace database {

static CardImage card_in(const EngineCall& call)
{
    const auto head_length = static_cast<std::size_t>(call.header.master_length);
    const auto row_length = static_cast<std::size_t>(call.header.row_length);
    const ConstBytes head = call.data().first(head_length);
    CardImage card {{head.begin(), head.end()}, {}};
    card.rows.reserve(static_cast<std::size_t>(std::max<int>(call.header.rows, 0)));
    // The bytes decide how many rows there are; header.rows only reserves room. With a head of 100
    // and rows of 40, 180 bytes give two rows. What follows the head must be a multiple of
    // row_length.
    for (ConstBytes rest = call.data().subspan(head_length); !rest.empty(); rest = rest.subspan(row_length))
        card.rows.emplace_back(rest.begin(), rest.begin() + static_cast<std::ptrdiff_t>(row_length));
    return card;
}

Result read_card_image(Code archive, std::int32_t number, CardImage& card)
{
    EngineCall call(request::read_card, archive, number);
    call.header.beside_windows = 1;
    const Result result = call.send();
    if (result.ok())
        card = card_in(call);
    return result;
}

static Result send_card(EngineCall& call, const CardImage& card)
{
    if (card.rows.size() > INT16_MAX)
        return code::request_too_large;
    std::vector<std::byte> data = card.head;
    for (const auto& row : card.rows)
        data.insert(data.end(), row.begin(), row.end());
    call.header.beside_windows = 1;
    call.header.masters = 1;
    call.header.master_length = static_cast<std::int32_t>(card.head.size());
    call.header.rows = static_cast<std::int16_t>(card.rows.size());
    // One length goes out for all rows, so they must be as long as the first.
    call.header.row_length = card.rows.empty() ? 0 : static_cast<std::int32_t>(card.rows[0].size());
    return call.send(data);
}

Result check_card_image(Code archive, CardImage& card, WhileOthersWrite then)
{
    const std::int32_t number = card_number(card.head);
    EngineCall call(number == 0 ? request::check_new : request::check_existing, archive, number);
    call.header.is_guess = then == WhileOthersWrite::give_up;
    const Result result = send_card(call, card);
    if (result.ok())
        card = card_in(call);
    return result;
}

Result add_card_image(Code archive, CardImage& card)
{
    EngineCall call(request::write_new, archive);
    if (const Result sent = send_card(call, card); !sent.ok())
        return sent;
    card = card_in(call);
    return card_number(card.head);
}

Result change_card_image(
    Code archive, std::int32_t number, const std::function<Result(CardImage&)>& change, CardImage& card)
{
    // Reading, changing and writing share one transaction, and commit is reached only if all three
    // went well. `card` is filled before that, so it counts only when the answer is a success.
    Transaction transaction;
    Result result = read_card_image(archive, number, card);
    if (result.ok())
        result = change(card);
    if (result.ok()) {
        EngineCall call(request::write_existing, archive, number);
        result = send_card(call, card);
        if (result.ok())
            card = card_in(call);
    }
    if (result.ok())
        result = transaction.commit();
    return result.ok() ? Result(number) : result;
}

Walk::Walk(Code archive, int key, ConstBytes first, ConstBytes last, std::int32_t warehouse)
{
    // Both limits go as one run of bytes; the size of the first, sent along, tells where the
    // second begins.
    std::vector<std::byte> limits(first.begin(), first.end());
    limits.insert(limits.end(), last.begin(), last.end());
    const Result opened = EngineCall(Ask::open_scan, archive)
                              .with(key, static_cast<std::int32_t>(first.size()), warehouse)
                              .send(limits);
    if (opened.ok())
        scan = opened;
    else
        failure = opened;
}

Walk::~Walk()
{
    if (scan != 0)
        ZRTScanClose(scan);
}

std::int32_t Walk::next(RecordBytes record)
{
    if (!failure.ok())
        return 0;
    EngineCall call(Ask::scan_next);
    const Result read = call.with(0, scan).send();
    if (read.ok()) {
        call.give(record);
        return call.header.record;
    }
    // The end is no failure, so result() stays good after it. A real failure is kept, and later
    // calls answer 0 without asking the engine.
    if (read != code::end_of_walk)
        failure = read;
    return 0;
}

}
