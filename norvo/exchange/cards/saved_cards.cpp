#include "norvo/exchange/cards/saved_cards.h"

#include "database/exchanged_cards.h"
#include "database/program_session.h"
#include "database/records.h"
#include "database/status_layout.h"
#include "database/transaction.h"
#include "kt4/base/memory.h"
#include "norvo/exchange/cards/card_lines.h"
#include "norvo/exchange/out_file.h"
#include "norvo/session/company_turns.h"
#include "norvo/session/fresh_status.h"
#include "norvo/session/process_mode.h"
#include "norvo/session/unattended.h"
#include "records/DBAQ.h"
#include "records/DBDF.h"
#include "records/DBMV.h"
#include "records/DBOR.h"
#include "records/DBPN.h"

#include <algorithm>
#include <random>

namespace norvo {

static const ExchangedArchive* exchanged(Code archive)
{
    const auto found = std::ranges::find(exchanged_archives, archive, &ExchangedArchive::code);
    return found == std::end(exchanged_archives) ? nullptr : &*found;
}

// ---- Marks

namespace {

class Sum {
public:
    void add(std::uint64_t value)
    {
        for (int i = 0; i < 8; ++i, value >>= 8)
            sum = (sum ^ (value & 0xFF)) * 1099511628211u;
    }
    std::string digits(int count) const
    {
        static constexpr std::string_view hexadecimal = "0123456789ABCDEF";
        const std::uint64_t mixed = sum ^ sum >> 32;
        std::string text;
        for (int i = 0; i < count; ++i)
            text += hexadecimal[mixed >> 4 * i & 0xF];
        return text;
    }

private:
    std::uint64_t sum = 14695981039346656037u;
};

}

std::string mark_of_columns(const IEMType& type)
{
    Sum columns;
    for (const auto& variant : type.variants)
        for (const IEMColumn& column : variant)
            columns.add(static_cast<std::uint32_t>(column.path.back()));
    return columns.digits(8);
}

static std::string mark_of(Code archive, const Card& card, ConstBytes head, const IEMType& type)
{
    constexpr std::size_t up_to_moment_of_creation = 10;
    Sum identity;
    identity.add(archive);
    if (card.number() == 0) {
        std::random_device random;
        identity.add(random());
        identity.add(random());
    }
    for (const std::byte one : head.first(up_to_moment_of_creation))
        identity.add(std::to_integer<std::uint64_t>(one));
    return identity.digits(16) + mark_of_columns(type);
}

// ---- One card

static EntryWriter entry_writer = nullptr;

void install_entry_writer(EntryWriter writer)
{
    entry_writer = writer;
}

static Result add_card_to(std::string& text, const archinfo& archive, Card& card, const IEMType& type,
    ConstBytes document = {})
{
    if (archive.code == DBPN::code && entry_writer && is_on(entries_for_other_program))
        return entry_writer(card, document, text);
    if (!archive.definition->rows)
        return IEMExpType(type, card.image(), text);
    return std_md_export(archive, card, type, text,
        {.lots = true, .shares = true, .mark = mark_of(archive.code, card, card.bytes(), type)});
}

Result export_current_arch(const archinfo& archive, Card& card, ConstBytes document)
{
    std::string text;
    const Result written = add_card_to(text, archive, card, columns_of_cards(archive.code), document);
    return written.ok() ? let_card_leave(archive.code, card.number(), text) : written;
}

// What a document or an invoice paid at once has made comes into being there as it does here.
static bool stays_here(Code archive, ConstBytes head)
{
    return (archive == DBMV::code && RecordView<DBMV::Stored>(head)[DBMV::automatic])
        || (archive == DBPN::code && RecordView<DBPN::Stored>(head)[DBPN::automatic]);
}

static bool is_final(Code archive, ConstBytes head)
{
    switch (archive) {
    case DBDF::code:
        return RecordView<DBDF::Stored>(head)[DBDF::confirmed];
    case DBOR::code:
        return RecordView<DBOR::Stored>(head)[DBOR::confirmed];
    case DBAQ::code:
        return RecordView<DBAQ::Stored>(head)[DBAQ::confirmed];
    default:
        return true;
    }
}

// ---- All that haven't left

namespace {

class Export {
public:
    explicit Export(const archinfo& archive)
        : archive(archive)
        , type(columns_of_cards(archive.code))
    {
    }

    Result run(const ExchangedArchive* with_new_cards)
    {
        Result result = take_waiting();
        if (result.ok() && with_new_cards)
            result = take_new(*with_new_cards);
        // The file first: what breaks off in between sends the same cards once more, with the same marks.
        if (result.ok() && !text.empty())
            result = write_file();
        return result.ok() ? note(with_new_cards) : result;
    }

private:
    Result take_waiting()
    {
        WaitingCard waiting;
        Result found;
        while ((found = next_leaving_card(archive.code, waiting)).ok()) {
            bool leaves = true;
            if (!waiting.text.empty())
                text += waiting.text;
            else if (const Result looked = look_again(waiting.card, leaves); !looked.ok())
                return looked;
            if (leaves)
                left.push_back(waiting.place);
        }
        return found == database::code::nothing_found ? Result(0) : found;
    }

    // One that was deleted meanwhile doesn't wait any more either.
    Result look_again(std::int32_t number, bool& leaves)
    {
        if (!ZRTKeyExists(archive.code, 1, std::as_bytes(std::span(&number, 1))))
            return 0;
        Card card(archive);
        const Result read = DBXReadFiles(card, number);
        if (!read.ok())
            return read;
        leaves = is_final(archive.code, card.bytes());
        return leaves ? add_card_to(text, archive, card, type) : Result(0);
    }

    Result take_new(const ExchangedArchive& exchange)
    {
        if (const Result read = ZRTUpdate_Local_Systatus(zrt_udp.status); !read.ok())
            return read;
        last = company_status()[exchange.last_exported];
        const std::int32_t first = last + 1;
        std::vector<std::byte> head(static_cast<std::size_t>(archive.record_length));
        database::Walk walk(archive.code, 1, std::as_bytes(std::span(&first, 1)));
        while (const std::int32_t number = walk.next(head)) {
            last = number;
            const Result came = card_has_arrived(archive.code, number);
            if (!came.ok())
                return came;
            if (came > 0 || stays_here(archive.code, head))
                continue;
            if (!is_final(archive.code, head)) {
                drafts.push_back(number);
                continue;
            }
            Card card(archive);
            Result added = DBXReadFiles(card, number);
            if (added.ok())
                added = add_card_to(text, archive, card, type);
            if (!added.ok())
                return added;
        }
        return walk.result();
    }

    Result write_file() const
    {
        const ExchangedArchive* const known = exchanged(archive.code);
        std::string folder;
        if (const Result found = outgoing_folder(folder); !found.ok())
            return found;
        OutFile file(folder + std::string(known ? known->file : "exp.txt"));
        if (const Result opened = file.go_on(); !opened.ok())
            return opened;
        file.write(text);
        return file.commit();
    }

    Result note(const ExchangedArchive* with_new_cards) const
    {
        if (left.empty() && !with_new_cards)
            return 0;
        Transaction transaction;
        Result result;
        for (const std::int32_t place : left)
            if (result = forget_leaving_card(archive.code, place); !result.ok())
                return result;
        for (const std::int32_t draft : drafts)
            if (result = let_card_leave(archive.code, draft); !result.ok())
                return result;
        if (with_new_cards && company_status()[with_new_cards->last_exported] != last) {
            company_status().set(with_new_cards->last_exported, last);
            if (result = ZRTWrite_Systatus(zrt_udp.status); !result.ok())
                return result;
        }
        return transaction.commit();
    }

    const archinfo& archive;
    const IEMType type;
    std::string text;
    std::vector<std::int32_t> left;    // places of those that waited
    std::vector<std::int32_t> drafts;  // from now on they wait
    std::int32_t last = 0;
};

}

// Nobody may sit at the desk, or somebody who may not read that archive. His own session knows the company's
// status as he last read it.
static Result as_the_program(const std::function<Result()>& work)
{
    Result result;
    {
        const ProgramSession session(zrt_udp.company + 1);
        result = session.result().ok() ? work() : session.result();
    }
    fresh_status();
    return result;
}

Result export_batch(Code archive)
{
    const archinfo* const known = archive_to_exchange(archive);
    return known ? as_the_program([&] { return Export(*known).run(exchanged(archive)); }) : Result(0);
}

// Whoever lets a card leave needn't have its archive switched on.
static Result export_handed_over(const archinfo& archive)
{
    WaitingCard waiting;
    const Result found = next_leaving_card(archive.code, waiting);
    if (found == database::code::nothing_found)
        return 0;
    return found.ok() ? Export(archive).run(nullptr) : found;
}

void export_saved_cards()
{
    if (!company_is_open() || !holds_the_archive())
        return;
    const Unattended nobody;
    const auto tell = [](Code archive, Result result) {
        if (!result.ok())
            Kt2Err(result, id("IEXP"), code_text(archive), 0);
    };
    const std::uint32_t switched_on = static_cast<std::uint32_t>(fresh_status()[SYST::exported_archives]);
    for (const ExchangedArchive& one : exchanged_archives)
        if (switched_on & one.switched_on)
            tell(one.code, export_batch(one.code));
    tell(0, as_the_program([&] {
        for (const auto& archive : zrt_udp.registry)
            tell(archive->code, export_handed_over(*archive));
        return Result(0);
    }));
}

// ---- Switching it on

static Result last_number(Code archive, std::int32_t& last)
{
    std::array<std::byte, database::status_layout::line_length + sizeof last> status {};
    const Result read = ZRTGetDBStatus(archive, 0, status);
    last = load_little<std::int32_t>(&status[database::status_layout::last_id]);
    return read;
}

Result begin_exports(RecordRef<SYST::Stored> status, std::uint32_t before)
{
    const std::uint32_t now = static_cast<std::uint32_t>(status[SYST::exported_archives]);
    for (const ExchangedArchive& archive : exchanged_archives) {
        if (!(now & ~before & archive.switched_on))
            continue;
        std::int32_t last = 0;
        if (const Result read = last_number(archive.code, last); !read.ok())
            return read;
        status.set(archive.last_exported, last);
    }
    return 0;
}

bool another_company_exports()
{
    for (int company = 0; company < number_of_companies(); ++company) {
        if (company == zrt_udp.company)
            continue;
        const auto status = record_by_id<SYST::Stored>(company + 1);
        if (!status || status[SYST::exported_archives] != 0)
            return true;
    }
    return false;
}

}
