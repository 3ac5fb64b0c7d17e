#include "norvo/exchange/cards/arriving_cards.h"

#include "common/errors.h"
#include "common/transfers.h"
#include "database/exchanged_cards.h"
#include "database/program_session.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/accounting/centres/centre_movement.h"
#include "norvo/cards/card_import.h"
#include "norvo/exchange/cards/card_lines.h"
#include "norvo/exchange/cards/saved_cards.h"
#include "norvo/exchange/schedule.h"
#include "norvo/exchange/transfer_journal.h"
#include "norvo/session/paths.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/lots.h"
#include "records/DBAQ.h"
#include "records/DBDF.h"
#include "records/DBLO.h"
#include "records/DBMG.h"
#include "records/DBMV.h"
#include "records/DBOR.h"
#include "records/DBRA.h"
#include "records/DBRI.h"
#include "records/DBRM.h"
#include "records/DBRO.h"

#include <algorithm>
#include <filesystem>
#include <map>
#include <memory>
#include <set>

namespace norvo {

// ---- Articles have other numbers here

template <class Row>
static void find_article(std::span<std::byte> bytes, const auto& code, const auto& number)
{
    constexpr std::int32_t description = -1;
    RecordRef<Row> row(bytes);
    const std::string article = row[code];
    const bool is_description = article.empty() || article.starts_with('#');
    row.set(number, is_description ? description : find_record(DBMG::by_code(article)).id);
}

static void find_article(Code archive, std::span<std::byte> row)
{
    switch (archive) {
    case DBMV::code:
        return find_article<DBRM::Stored>(row, DBRM::article, DBRM::article_id);
    case DBDF::code:
        return find_article<DBRI::Stored>(row, DBRI::article, DBRI::article_id);
    case DBOR::code:
        return find_article<DBRO::Stored>(row, DBRO::article, DBRO::article_id);
    case DBAQ::code:
        return find_article<DBRA::Stored>(row, DBRA::article, DBRA::article_id);
    default:
        return;
    }
}

// ---- One card

namespace {

struct ArrivingCard {
    explicit ArrivingCard(const archinfo& archive)
        : archive(archive)
        , card(archive)
    {
    }

    // In its transaction. What it goes with here has been made by now.
    Result write_with_it() const
    {
        Result result = lots.empty() ? Result() : write_lots();
        if (result.ok() && !shares.empty())
            result = write_shares();
        return result.ok() && !mark.empty() ? note_arrived_card(archive.code, card.number(), mark) : result;
    }

    const archinfo& archive;
    Card card;
    std::string text;
    std::string mark;
    std::map<int, RowWithLots> lots;
    std::vector<Record<DBRB::Stored>> shares;
    std::int32_t refused = 0;

private:
    Result write_lots() const
    {
        const auto movement = archive.code == DBMV::code ? find_record(DBMV::by_number(card.number()))
                                                         : find_record(DBMV::by_document(card.number()));
        if (!movement)
            return movement.result;
        std::vector<RowWithLots> rows;
        for (const auto& [number, row] : lots)
            rows.push_back(row);
        return manage_mv2lotti(movement, rows);
    }

    Result write_shares() const
    {
        JournalEntry entry;
        if (const Result read = read_entry(card.number(), entry); !read.ok())
            return read;
        CentreMovement movement;
        fill_mc_head_from_pn(movement.head, entry);
        for (const Record<DBRB::Stored>& share : shares) {
            if (const std::int32_t missing = missing_code(DBRB::code, share.bytes()))
                return missing;
            movement.rows.push_back(share);
            movement.rows.back().set(DBRB::entry, entry.number());
        }
        return add_card(movement);
    }
};

// ---- A file, which is read in several turns

constexpr std::int32_t other_columns = database::code::archive_too_new;

class ArrivingFile {
public:
    ArrivingFile(const archinfo& archive, const FileSpec& path)
        : archive(archive)
        , path(path)
        , type(columns_of_cards(archive.code))
        , share_type(columns_of_shares())
        , columns(mark_of_columns(type))
        , cards(archive, path)
    {
        result = file.open(path);
        if (result.ok())
            look_ahead();
    }

    // True: the others have their turn now, and there is more.
    bool go_on()
    {
        bool has_time = true;
        while (has_time && result.ok()) {
            result = take_next();
            if (result.ok() && !cards.go_on([&] { return has_time = false, true; }))
                break;
        }
        return !has_time && result.ok();
    }

    // 0 when all has been read.
    Result end()
    {
        const Result stored = cards.end();
        if (!stored.ok())
            return stored;
        return result == file_error::end_of_file ? Result() : result;
    }

    // Cards that came while it was read stand behind the others.
    bool has_grown() const
    {
        std::error_code gone;
        const auto size = std::filesystem::file_size(path, gone);
        return !gone && static_cast<std::int64_t>(size) != file.length();
    }

    const archinfo& archive;
    const FileSpec path;

    const CardImport& outcome() const { return cards; }

private:
    void look_ahead() { next_line = IEMGetVariant(type, file); }
    bool is_head() const { return next_line % 2 == 1 && next_line < share_line; }

    static std::string mark_in(std::string_view line)
    {
        const std::string_view last = line.substr(line.rfind('\t') + 1);
        const bool is_mark = last.size() == mark_length
            && std::ranges::all_of(last, [](char c) { return std::isxdigit(static_cast<unsigned char>(c)); });
        return is_mark ? std::string(last) : std::string();
    }

    // A line of the card, of whatever kind; then the next one is looked at.
    Result read(ArrivingCard& came, const IEMType& of, const Kt2Image& image, std::int32_t variant)
    {
        came.text += (came.text.empty() ? "" : "\r") + to_utf8(file.record());
        const Result read = IEMCopyTypeVariant(of, file, image, variant);
        if (read > 0)
            came.refused = refusal::invalid_value;
        look_ahead();
        return std::min(read.code, 0);
    }

    void read_lot(ArrivingCard& came)
    {
        came.text += '\r' + to_utf8(file.record());
        std::string fields[4];
        IEMField field;
        for (std::string& text : fields)
            if (file.next_field(field))
                text = to_utf8(trim(field.text));
        file.finish();
        const int row = std::atoi(fields[3].c_str());
        RowWithLots& with_lots = came.lots.try_emplace(row, RowWithLots {row, fields[0], {}}).first->second;
        with_lots.lots.push_back({0, fields[1], rules::Dec::typed(fields[2])});
        look_ahead();
    }

    Result read_card(ArrivingCard& came)
    {
        came.mark = mark_in(file.record());
        if (!came.mark.empty() && !came.mark.ends_with(columns))
            return other_columns;
        const std::int32_t head = next_line;
        Result read_so_far = read(came, type, came.card.image(), head);
        while (read_so_far.ok() && next_line == head + 1) {
            const auto row = came.card.add_row();
            read_so_far = read(came, type, {archive.row_layout, row}, head + 1);
            find_article(archive.code, row);
        }
        while (read_so_far.ok() && next_line == share_line) {
            const archinfo& movements = *getnamedarchinfo(DBMC::code);
            Record<DBRB::Stored>& share = came.shares.emplace_back();
            read_so_far = read(came, share_type, {movements.row_layout, share.bytes()}, -1);
        }
        while (read_so_far.ok() && next_line == lot_line)
            read_lot(came);
        if (next_line < 0 && file.is_cut())  // its last rows may be missing
            came.refused = refusal::invalid_value;
        return read_so_far;
    }

    Result take_next()
    {
        while (next_line >= 0) {
            if (!is_head()) {
                cards.refuse(refusal::invalid_value, to_utf8(file.record()));
                file.finish();
                look_ahead();
                return 0;
            }
            ArrivingCard came(archive);
            if (const Result read = read_card(came); !read.ok())
                return read;
            const Result known = came.mark.empty() ? Result() : arrived_card(archive.code, came.mark);
            if (!known.ok())
                return known;
            if (known > 0)
                continue;
            if (came.refused)
                cards.refuse(came.refused, came.text);
            else
                cards.take(came.card, came.text, [&] { return came.write_with_it(); });
            return 0;
        }
        return next_line;
    }

    const IEMType type;
    const IEMType share_type;
    const std::string columns;
    CardImport cards;
    RecordText file;
    std::int32_t next_line = 0;  // what the line at hand is; below 0: there is none
    Result result;
};

struct Incoming {
    std::unique_ptr<ArrivingFile> file;
    std::set<FileSpec> left_alone;  // of another version: until the archive is opened again
};

}

static Incoming& incoming_files()
{
    static Incoming files;
    return files;
}

// ---- The folder

static std::unique_ptr<ArrivingFile> next_file(const FileSpec& folder)
{
    for (const ExchangedArchive& one : exchanged_archives) {
        const FileSpec path = folder + std::string(one.file);
        const archinfo* const archive = archive_to_exchange(one.code);
        if (one.code == DBLO::code || !archive || !std::filesystem::exists(path)
            || incoming_files().left_alone.contains(path))
            continue;
        note_transfer(id("XXIM"), one.code, 0, 0, "start");
        return std::make_unique<ArrivingFile>(*archive, path);
    }
    return {};
}

static void tell_outcome(const ArrivingFile& file)
{
    const CardImport& cards = file.outcome();
    ignore(ZRTAdd2Journal(id("IMFF"), static_cast<std::int32_t>(file.archive.code), cards.imported,
               cards.errors, cards.warnings, "result"),
        "the cards count, not their number");
    if (cards.errors > 0)
        tell_at_desk(MGetString(text_id::XQCR, {std::to_string(cards.errors), cards.error_log()}));
}

// False when it has to be tried again another time: what has arrived by now is passed over then.
static bool end_file(ArrivingFile& file)
{
    Result ended = file.end();
    tell_outcome(file);
    if (ended.ok() && file.has_grown())
        return true;
    if (ended.ok())
        ended = xx_put_file_in_old(file.path);
    note_transfer(id("XXIM"), file.archive.code, 0, ended, "end");
    if (ended != other_columns)
        return ended.ok();
    incoming_files().left_alone.insert(file.path);
    tell_at_desk(MGetString(text_id::XQCV, {file.path}));
    return true;
}

bool do_auto_import(const FileSpec& folder)
{
    const ProgramSession session(zrt_udp.company + 1);
    const Unattended nobody;
    if (!session.result().ok() || another_company_exports())
        return false;  // then they are that company's
    auto& file = incoming_files().file;
    if (!file && !(file = next_file(folder)))
        return false;
    if (file->go_on())
        return true;
    const std::unique_ptr<ArrivingFile> done = std::move(file);
    return end_file(*done);
}

void stop_auto_import()
{
    incoming_files() = {};
}

}
