#include "database/records.h"

#include "database/exchange.h"
#include "database/transaction.h"
#include "kt4/base/memory.h"

namespace database {

static CardImage card_in(const Exchange& exchange)
{
    const auto head_length = static_cast<std::size_t>(exchange.header.master_length);
    const auto row_length = static_cast<std::size_t>(exchange.header.row_length);
    const ConstBytes head = exchange.data().first(head_length);
    CardImage card {{head.begin(), head.end()}, {}};
    for (ConstBytes rest = exchange.data().subspan(head_length); !rest.empty();
         rest = rest.subspan(row_length))
        card.rows.emplace_back(rest.begin(), rest.begin() + static_cast<std::ptrdiff_t>(row_length));
    return card;
}

Result read_card_image(Code archive, std::int32_t number, CardImage& card)
{
    Exchange exchange(request::read_card, archive, number);
    exchange.header.beside_windows = 1;
    const Result result = exchange.send();
    if (result.ok())
        card = card_in(exchange);
    return result;
}

static Result send_card(Exchange& exchange, const CardImage& card)
{
    if (card.rows.size() > INT16_MAX)
        return code::request_too_large;
    std::vector<std::byte> data = card.head;
    for (const auto& row : card.rows)
        data.insert(data.end(), row.begin(), row.end());
    exchange.header.beside_windows = 1;
    exchange.header.masters = 1;
    exchange.header.master_length = static_cast<std::int32_t>(card.head.size());
    exchange.header.rows = static_cast<std::int16_t>(card.rows.size());
    exchange.header.row_length = card.rows.empty() ? 0 : static_cast<std::int32_t>(card.rows[0].size());
    return exchange.send(data);
}

static std::int32_t number_of(const CardImage& card)
{
    return load_little<std::int32_t>(card.head.data());
}

Result check_card_image(Code archive, const CardImage& card)
{
    const std::int32_t number = number_of(card);
    Exchange exchange(number == 0 ? request::check_new : request::check_existing, archive, number);
    return send_card(exchange, card);
}

Result add_card_image(Code archive, CardImage& card)
{
    Exchange exchange(request::write_new, archive);
    if (const Result sent = send_card(exchange, card); !sent.ok())
        return sent;
    card = card_in(exchange);
    return number_of(card);
}

Result change_card_image(Code archive, std::int32_t number, const std::function<Result(CardImage&)>& change)
{
    Transaction transaction;
    CardImage card;
    Result result = read_card_image(archive, number, card);
    if (result.ok())
        result = change(card);
    if (result.ok()) {
        Exchange exchange(request::write_existing, archive, number);
        result = send_card(exchange, card);
    }
    if (result.ok())
        result = transaction.commit();
    return result.ok() ? Result(number) : result;
}

Walk::Walk(Code archive, int key, ConstBytes first, ConstBytes last, std::int32_t warehouse)
{
    std::vector<std::byte> limits(first.begin(), first.end());
    limits.insert(limits.end(), last.begin(), last.end());
    const Result opened = Exchange(Ask::open_scan, archive)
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
    Exchange exchange(Ask::scan_next);
    const Result read = exchange.with(0, scan).send();
    if (read.ok()) {
        exchange.give(record);
        return exchange.header.record;
    }
    if (read != code::end_of_walk)
        failure = read;
    return 0;
}

}
