#include "norvo/exchange/cards/lost_cards.h"

#include "database/program_session.h"
#include "database/records.h"
#include "database/transaction.h"
#include "kt4/base/format.h"
#include "norvo/exchange/cards/card_lines.h"
#include "norvo/exchange/cards/card_marks.h"
#include "norvo/exchange/cards/changed_cards.h"
#include "norvo/exchange/cards/saved_cards.h"
#include "norvo/session/company_turns.h"
#include "norvo/session/registry.h"
#include "records/DBLO.h"
#include "records/DBPN.h"

namespace norvo {

// ---- The side that lacks them

Result ask_for_lost_cards()
{
    const ProgramSession session(1);
    if (!session.result().ok())
        return session.result();
    std::string requests;
    std::vector<std::int32_t> places;
    WaitingCard waiting;
    Result found;
    while ((found = next_leaving_card(SYST::code, waiting)).ok()) {
        places.push_back(waiting.place);
        for (int company = 0; company < number_of_companies(); ++company) {
            const auto status = record_by_id<SYST::Stored>(company + 1);
            if (status[SYST::exported_archives] != 0 || status[SYST::exports_new_cards])
                requests += formatted("%s\t%s\t%d\r%s\r", std::string(card_change::asks),
                    code_text(SYST::code), company, waiting.text.substr(card_change::asks.size()));
        }
    }
    if (found != database::code::nothing_found || places.empty())
        return found == database::code::nothing_found ? Result(0) : found;
    if (const Result written = send_with_changes(requests); !written.ok())
        return written;
    Transaction transaction;
    for (const std::int32_t place : places)
        if (const Result forgotten = forget_leaving_card(SYST::code, place); !forgotten.ok())
            return forgotten;
    return transaction.commit();
}

// ---- The side that has them

// Files may have waited for the server before the copy was made, and clocks differ.
static std::uint64_t with_time_under_way(std::uint64_t copied)
{
    constexpr std::uint64_t week = std::uint64_t {7} << 32;
    return copied - std::min(copied, week);
}

// Calls `take` with each card that was written since.
static Result each_since(std::uint64_t since, const archinfo& archive,
    const std::function<Result(std::int32_t card, ConstBytes record)>& take)
{
    std::vector<std::byte> record(static_cast<std::size_t>(archive.record_length));
    database::Walk walk(archive.code, 1);
    while (const std::int32_t card = walk.next(record))
        if (moment_in(record, database::card_header::modified) >= since)
            if (const Result taken = take(card, record); !taken.ok())
                return taken;
    return walk.result();
}

static Result let_whole_card_leave(const archinfo& archive, std::int32_t number)
{
    Card card(archive);
    const Result read = DBXReadFiles(card, number);
    return read.ok() ? export_current_arch(archive, card) : read;
}

// Those made here leave by themselves until the counter has reached them.
static Result has_been_there(const ExchangedArchive& archive, std::int32_t number, ConstBytes head)
{
    std::string mark;
    const Result came = mark_of_card(archive.code, number, &mark);
    if (!came.ok() || came > 0)
        return came.ok() ? Result(is_kept_where_made(mark)) : came;
    const bool is_sent
        = (static_cast<std::uint32_t>(company_status()[SYST::exported_archives]) & archive.switched_on) != 0;
    return is_sent && number <= company_status()[archive.last_exported] && is_final(archive.code, head)
        && !is_made_by_another(archive.code, head);
}

Result let_lost_cards_leave(const FieldChanges& asked)
{
    const auto copied = asked.moments.find(FieldChanges::of_all);
    if (copied == asked.moments.end())
        return 0;
    const std::uint64_t since = with_time_under_way(copied->second);
    const std::string had = std::string(card_change::had) + asked.text();
    Transaction transaction;
    Result result = ZRTUpdate_Local_Systatus(zrt_udp.status);
    for (const auto& archive : zrt_udp.registry)
        if (result.ok() && leaves_when_changed(archive->code))
            result = each_since(since, *archive,
                [&](std::int32_t card, ConstBytes) { return let_card_leave(archive->code, card, had); });
    for (const ExchangedArchive& one : exchanged_archives) {
        const archinfo* const archive = one.code == DBLO::code ? nullptr : archive_to_exchange(one.code);
        const bool is_for_another_program = one.code == DBPN::code && is_on(entries_for_other_program);
        if (result.ok() && archive && !is_for_another_program)
            result = each_since(since, *archive, [&](std::int32_t card, ConstBytes head) {
                const Result has_been = has_been_there(one, card, head);
                return has_been > 0 ? let_whole_card_leave(*archive, card) : has_been;
            });
    }
    return result.ok() ? transaction.commit() : result;
}

}
