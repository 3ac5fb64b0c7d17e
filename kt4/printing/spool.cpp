/*
 * Writes a print into one growing file and reads single pages back, even while later pages are
 * still to come. The file holds header, session with layout, pages, index and pictures, in this
 * order. The header is a placeholder until save overwrites it with the real offsets. Writing needs
 * create or create_temporary, then add_session, then open_page, add_band and close_page for each
 * page, and save last; Recorder makes these calls on behalf of a print. Reading rests on the
 * members that open fills from the file and that writing keeps up to date. The transfer functions
 * serve both directions, so writer and reader share one set of offsets.
 */
#include "kt4/printing/spool.h"

#include "kt4/files/replace.h"
#include "kt4/forms/layout.h"
#include "kt4/printing/stored_layout.h"

#include <cerrno>
#include <fcntl.h>
#include <filesystem>
#include <unistd.h>

namespace printing {

using forms::Image;

// Version 0 ends with the text at 44: 44 + 64 = 108. Three picture numbers of 4 bytes each bring
// the newer header to 120.
static constexpr std::size_t header_length = 120;
static constexpr std::size_t old_header_length = 108;  // without pictures
static constexpr std::size_t session_length = 418;
static constexpr std::size_t page_prefix = 10;
static constexpr std::size_t band_head = 40;
static constexpr std::size_t entry_length = 12;
static constexpr std::size_t picture_head = 16;
static constexpr std::size_t information_room = 64;
// A new file carries this version until save replaces it, which tells a print that broke off from
// a damaged file.
static constexpr std::int32_t unfinished = -1;
static constexpr std::int32_t complete = 0x10000;

static void transfer_moment(Image& image, std::size_t at, Kt2DateTime& moment)
{
    image.value<std::uint16_t>(at, moment.day);
    image.value<std::uint32_t>(at + 2, moment.time);
}

struct Spool::Header {
    Code mark = id("pmfh");
    std::int32_t version = unfinished;
    std::size_t pages = 0;
    std::size_t session_at = header_length;
    std::size_t session_length = 0;
    std::size_t pages_at = 0;
    std::size_t index_at = 0;
    Kt2DateTime created;
    Kt2DateTime saved;
    std::string information;
    std::size_t pictures = 0;
    std::size_t pictures_at = 0;
    std::size_t pictures_length = 0;

    // The version has to be known before the early return, as it decides how far the header
    // reaches. With version 0 the picture members stay 0, so read_pictures finds nothing to do.
    void transfer(Image& image)
    {
        image.value<std::uint32_t>(0, mark);
        image.value<std::int32_t>(4, version);
        image.value<std::int32_t>(8, pages);
        image.value<std::int32_t>(12, session_at);
        image.value<std::int32_t>(16, session_length);
        image.value<std::int32_t>(20, pages_at);
        image.value<std::int32_t>(24, index_at);
        image.derived<std::int32_t>(28, static_cast<std::int64_t>(pages * entry_length));
        transfer_moment(image, 32, created);
        transfer_moment(image, 38, saved);
        image.closed_text(44, information_room, information);
        if (version == 0)
            return;
        image.value<std::int32_t>(108, pictures);
        image.value<std::int32_t>(112, pictures_at);
        image.value<std::int32_t>(116, pictures_length);
    }

    std::vector<std::byte> stored()
    {
        Image image(header_length);
        transfer(image);
        return image.take();
    }
};

// A band as it was printed: a module without items. Answers where it ends.
static std::size_t transfer_band(Image& image, std::size_t at, Module& band, int& option)
{
    image.value<std::uint32_t>(at, band.id);
    image.value<std::int32_t>(at + 4, option);
    image.value<std::uint32_t>(at + 8, band.flags);
    image.rect(at + 12, band.designed);
    transfer_font(image, at + 20, band.font);
    const std::size_t fields = image.offset<std::int32_t>(at + 28, band.fields.size());
    const std::size_t record = image.offset<std::int32_t>(at + 32, band.record.size());
    transfer_bytes(image, at + band_head, record, band.record);
    const std::size_t end = transfer_fields(image, at + band_head + record, fields, band.fields);
    // The length at 36 counts what follows the head: a record of 6 bytes and one field of 38 give
    // 44, so the band ends 84 bytes from its start. When reading, the stored length leads to the
    // next band.
    return at + band_head + image.offset<std::int32_t>(at + 36, end - at - band_head);
}

static std::string beside(const std::string& path)
{
    return path + ".new";
}

Spool::~Spool()
{
    if (file >= 0)
        file_system().close(file);
    // final_path is set only from a successful create until save puts the file in place, so a
    // spool that is temporary, saved or opened for reading removes nothing.
    if (!final_path.empty())
        file_system().remove(beside(final_path));
}

// ---- Writing

static Result write_all(int file, std::span<const std::byte> bytes, std::size_t at)
{
    // One call may write less than it was given, so the rest is tried again. Zero bytes count as a
    // full disk, or this would loop for ever.
    while (!bytes.empty()) {
        const long written = file_system().write_at(file, bytes, static_cast<long long>(at));
        if (written <= 0)
            return written < 0 ? code_from_errno(errno) : file_error::disk_full;
        bytes = bytes.subspan(static_cast<std::size_t>(written));
        at += static_cast<std::size_t>(written);
    }
    return 0;
}

Result Spool::append(std::span<const std::byte> bytes)
{
    if (end + bytes.size() > INT32_MAX)
        return outside_range;
    // exchange hands out the old end as the place to write and moves end on: with end at 120, a
    // block of 918 bytes goes to 120 and leaves end at 1038.
    return write_all(file, bytes, std::exchange(end, end + bytes.size()));
}

Result Spool::create(const std::string& path)
{
    constexpr int for_everybody = 0666;
    if (file = file_system().open(beside(path), O_RDWR | O_CREAT | O_TRUNC | O_CLOEXEC, for_everybody);
        file < 0)
        return code_from_errno(errno);
    final_path = path;
    return append(Header().stored());
}

Result Spool::create_temporary()
{
    std::error_code failed;
    std::string name = std::filesystem::temp_directory_path(failed) / "norvo-XXXXXX";
    if (file = mkostemp(name.data(), O_CLOEXEC); file < 0)
        return code_from_errno(errno);
    // The open descriptor keeps the bytes reachable without a name, and the system frees them once
    // it is closed. final_path stays empty, which tells save that nothing is to be put in place.
    unlink(name.c_str());
    return append(Header().stored());
}

Result Spool::add_session(const PrintSession& session)
{
    constexpr int replay_copy = 2;
    constexpr int points_an_inch = 72;
    // Cut in its converted form, as a cut through the UTF-8 bytes could split a letter. At most 63
    // are kept, one less than the header's room.
    information = to_utf8(from_utf8(session.title).substr(0, information_room - 1));
    created = session.printed_at;
    paper_place = session.paper;
    page_place = session.page;
    layout = *session.layout;

    Image image(session_length);
    image.derived<std::uint32_t>(4, id("prnt"));
    image.derived<std::int32_t>(8, replay_copy);
    image.derived<std::int32_t>(12, session.page_number);
    transfer_moment(image, 16, created);
    image.derived<std::int32_t>(30, points_an_inch);
    image.derived<std::int32_t>(34, points_an_inch);
    image.rect(38, paper_place);
    image.rect(46, page_place);
    image.derived<std::int32_t>(82, session.characters_per_line);
    image.derived<std::int32_t>(86, session.lines_per_page);
    std::vector<std::byte> block = image.take();
    std::ranges::copy(layout_block(layout), std::back_inserter(block));
    // Taken before append moves end. With a layout of 500 bytes the block has 418 + 500 = 918, so
    // the first page begins at 120 + 918 = 1038.
    first_page_at = end + block.size();
    return append(block);
}

void Spool::open_page(const PrintSession& session)
{
    Image image(page_prefix);
    Kt2DateTime moment = session.printed_at;
    image.derived<std::int32_t>(0, session.page_number);
    transfer_moment(image, 4, moment);
    written_page = image.take();
    written_bands = 0;
}

// Each band keeps the place that it was given: who reads it knows nothing of columns and footers.
void Spool::add_band(const PrintSession& session, const PlacedBand& placed)
{
    // The place is stored from the corner of page_place: with that at left 30, top 40, a band at
    // 30, 100 is kept as 0, 60. The floats flag goes because the place is settled.
    Module band {.id = placed.id,
        .flags = placed.flags & ~module_flag::floats,
        .designed = placed.place.moved(-page_place.left, -page_place.top),
        .font = placed.font,
        .record = {placed.image.data.begin(), placed.image.data.end()},
        .fields = placed.fields};
    if (placed.borders_only)
        for (BandField& field : band.fields)
            field = {field_kind::text, field.flags & ~field_flag::click_region, field.place};
    Image image(band_head);
    int option = 0;
    transfer_band(image, 0, band, option);
    const std::vector<std::byte> bytes = image.take();
    written_page.insert(written_page.end(), bytes.begin(), bytes.end());
    ++written_bands;
    // Copying the whole collection for each band would be wasteful, so only a changed number of
    // pictures leads to it. This relies on pictures being added, not exchanged.
    if (pictures.size() != session.pictures.size())
        pictures = session.pictures;
}

Result Spool::close_page()
{
    // The offset must be taken before append moves end: a page at 1238 with first_page_at 1038
    // gets 200. It enters the index only once written, so pages() doesn't count a page that
    // failed.
    const Entry entry {end - first_page_at, written_page.size(), written_bands};
    const Result written = append(written_page);
    if (written.ok())
        index.push_back(entry);
    return written;
}

Result Spool::save()
{
    // The offsets rest on end as it is before the append below. The index takes 12 bytes a page,
    // so with 3 pages the pictures begin at end + 36.
    Header header {.version = complete,
        .pages = index.size(),
        .session_length = first_page_at - header_length,
        .pages_at = first_page_at,
        .index_at = end,
        .created = created,
        .information = information,
        .pictures = pictures.size(),
        .pictures_at = end + index.size() * entry_length};
    Kt2TimeNow(&header.saved);
    Image image(index.size() * entry_length);
    for (std::size_t at = 0; Entry & entry : index) {
        image.value<std::int32_t>(at, entry.offset);
        image.value<std::int32_t>(at + 4, entry.length);
        image.value<std::int32_t>(at + 8, entry.bands);
        at += entry_length;
    }
    for (auto& [picture, bytes] : pictures) {
        const std::size_t at = image.size();
        // Storing the bytes first makes the image grow over the 16 bytes of head too, which are
        // then filled in. The next picture follows without padding.
        transfer_bytes(image, at + picture_head, bytes.size(), bytes);
        image.derived<std::int32_t>(at + 4, static_cast<std::int64_t>(bytes.size()));
        image.derived<std::int32_t>(at + 8, picture);
        image.derived<std::uint32_t>(at + 12, id("pict"));
    }
    Result result = append(image.take());
    header.pictures_length = end - header.pictures_at;
    // The header comes last, and only if index and pictures are written, so a file that calls
    // itself complete has both.
    if (result.ok())
        result = write_all(file, header.stored(), 0);
    if (!result.ok() || final_path.empty())
        return result;
    // The bytes should reach the disk before the file takes its final name, or a crash could leave
    // that name on lost content.
    if (file_system().sync(file) < 0)
        return code_from_errno(errno);
    // Emptying final_path gives the file out of the destructor's hands.
    const std::string path = std::exchange(final_path, {});
    return put_in_place(beside(path), path);
}

// ---- Reading

Result Spool::read(std::size_t at, std::size_t length, std::vector<std::byte>& bytes) const
{
    // Compares by subtraction, as at + length could wrap round with numbers from a damaged file.
    // Checking before the resize keeps a wild length from claiming memory.
    if (at > end || length > end - at)
        return bad_argument;
    bytes.resize(length);
    const ssize_t got = pread(file, bytes.data(), length, static_cast<off_t>(at));
    return got < 0 ? code_from_errno(errno) : std::cmp_equal(got, length) ? 0 : bad_argument;
}

Result Spool::open(const std::string& path)
{
    // O_NONBLOCK keeps a named pipe without a writer from holding up the program here.
    if (file = file_system().open(path, O_RDONLY | O_CLOEXEC | O_NONBLOCK, 0); file < 0)
        return code_from_errno(errno);
    end = static_cast<std::size_t>(std::max<off_t>(0, lseek(file, 0, SEEK_END)));
    std::vector<std::byte> bytes;
    // A file of 50 bytes is asked for 108 and fails, one of 110 gives 110, one of 5000 gives 120.
    // So a short file of version 0 isn't refused for lacking the picture numbers.
    if (const Result got = read(0, std::clamp(end, old_header_length, header_length), bytes); !got.ok())
        return got;
    Header header;
    Image image(bytes);
    header.transfer(image);
    if (header.mark == Header().mark && header.version < 0)
        return outside_range;
    if (image.damaged() || header.mark != Header().mark
        || (header.version != 0 && header.version != complete))
        return bad_argument;
    information = header.information;
    first_page_at = header.pages_at;
    for (const auto step : {&Spool::read_session, &Spool::read_index, &Spool::read_pictures})
        if (const Result got = (this->*step)(header); !got.ok())
            return got;
    return 0;
}

Result Spool::read_session(const Header& header)
{
    std::vector<std::byte> bytes;
    if (const Result got = read(header.session_at, header.session_length, bytes); !got.ok())
        return got;
    Image image(bytes);
    image.rect(38, paper_place);
    image.rect(46, page_place);
    // The fixed part must be there in full before the span is cut behind it; all that follows is
    // the layout.
    if (bytes.size() < session_length || paper_place.empty())
        return bad_argument;
    return read_layout_block(std::span(bytes).subspan(session_length), layout);
}

Result Spool::read_index(const Header& header)
{
    std::vector<std::byte> bytes;
    // Fetching the entries also checks the number of pages: 3 of them need 36 bytes inside the
    // file.
    if (const Result got = read(header.index_at, header.pages * entry_length, bytes); !got.ok())
        return got;
    Image image(bytes);
    for (std::size_t at = 0; at < bytes.size(); at += entry_length) {
        Entry& entry = index.emplace_back();
        image.value<std::int32_t>(at, entry.offset);
        image.value<std::int32_t>(at + 4, entry.length);
        image.value<std::int32_t>(at + 8, entry.bands);
    }
    return image.damaged() ? bad_argument : 0;
}

Result Spool::read_pictures(const Header& header)
{
    std::vector<std::byte> bytes;
    if (const Result got = read(header.pictures_at, header.pictures_length, bytes); !got.ok())
        return got;
    Image image(bytes);
    // A picture that runs past the block damages the image and ends the loop, whatever the count
    // says. If a number comes twice, the later bytes stand.
    for (std::size_t count = 0, at = 0; count < header.pictures && !image.damaged(); ++count) {
        const std::size_t length = image.offset<std::int32_t>(at + 4, 0);
        std::int32_t picture = 0;
        image.value<std::int32_t>(at + 8, picture);
        transfer_bytes(image, at + picture_head, length, pictures[picture]);
        at += picture_head + length;
    }
    return image.damaged() ? bad_argument : 0;
}

void Spool::add_regions(const Module& band, const Rect& place, ReadPage& read)
{
    // The layout's module of the same id tells which fields are click regions and where their
    // values lie; the values themselves come from the printed band's record.
    const Module* designed = pm_find_id(layout, band.id);
    if (!designed)
        return;
    for (const BandField& field : designed->fields) {
        Kt2DataItem item;
        // The record may be shorter than the design expects: an item at offset 20 with 8 bytes
        // needs a record of 28, otherwise its field is passed over.
        if (!(field.flags & field_flag::click_region) || !field.is_value()
            || SubSearchKt2DataItem(designed->items, static_cast<Code>(field.kind), &item) < 0
            || std::size_t {item.offset} + item.length > band.record.size())
            continue;
        const std::string value(reinterpret_cast<const char*>(band.record.data()) + item.offset, item.length);
        if (!trim(value).empty())
            read.regions.emplace_back(AdjustRect(field.place, place),
                ClickRegion {item.id, value, static_cast<int>(field.shown >> display::conversion_shift)});
    }
}

Result Spool::read_page(int page, ReadPage& into)
{
    if (page < 1 || page > pages())
        return bad_argument;
    const Entry& entry = index[static_cast<std::size_t>(page) - 1];
    std::vector<std::byte> bytes;
    if (const Result got = read(first_page_at + entry.offset, entry.length, bytes); !got.ok())
        return got;
    Image image(bytes);
    ReadPage result;
    image.value<std::int32_t>(0, result.number);
    PageDrawing drawing(paper());
    // Each band is placed from where the one before it ended, so they have to be taken in their
    // stored order.
    int position = page_place.top;
    for (std::size_t count = 0, at = page_prefix; count < entry.bands; ++count) {
        Module band;
        int option = 0;
        at = transfer_band(image, at, band, option);
        if (image.damaged())
            return bad_argument;
        const Rect place = place_band(band, page_place, position, option);
        position = place.bottom;
        add_regions(band, place, result);
        const Module* designed = pm_find_id(layout, band.id);
        const Kt2Image record {
            designed ? std::span(designed->items) : std::span<const Kt2DataItem>(), band.record};
        // The drawing counts from the paper's corner: with paper_place.left at -20, a band at 0 is
        // drawn at 20. The fields are moved away here, so nothing after this may use them.
        drawing.draw({band.id, band.flags, place.moved(-paper_place.left, -paper_place.top), band.font,
                         std::move(band.fields), record},
            pictures);
    }
    result.marks = drawing.finished();
    into = std::move(result);
    return 0;
}

// Where regions overlap, the one added first wins. The answer points into regions and lasts only
// while they stay unchanged.
const ClickRegion* Spool::ReadPage::region_at(Point point) const
{
    const auto found
        = std::ranges::find_if(regions, [&](const auto& region) { return region.first.holds(point); });
    return found == regions.end() ? nullptr : &found->second;
}

// ---- As a destination

namespace {

// Without a path, the caller must have created the spool before the print begins.
class Recorder final : public Destination {
public:
    Recorder(std::shared_ptr<Spool> spool, std::function<Result()> page_done, std::string path = {})
        : spool(std::move(spool))
        , page_done(std::move(page_done))
        , path(std::move(path))
    {
    }

    Result open(PrintSession&) override { return path.empty() ? Result() : spool->create(path); }
    Result bound(PrintSession& session) override { return spool->add_session(session); }
    Result begin_page(PrintSession& session) override
    {
        spool->open_page(session);
        return 0;
    }
    Result band(PrintSession& session, const PlacedBand& band) override
    {
        spool->add_band(session, band);
        return 0;
    }
    Result end_page(PrintSession&) override
    {
        const Result closed = spool->close_page();
        // page_done is called once the page is in the index, so it can already read it. Its
        // failure is passed on as the answer for the page.
        return closed.ok() && page_done ? page_done() : closed;
    }
    Result finish(PrintSession&) override { return spool->save(); }

private:
    const std::shared_ptr<Spool> spool;
    const std::function<Result()> page_done;
    const std::string path;  // of one that is still to be created
};

}

std::unique_ptr<Destination> spool_destination(
    std::shared_ptr<Spool> spool, std::function<Result()> page_done)
{
    return std::make_unique<Recorder>(std::move(spool), std::move(page_done));
}

std::unique_ptr<Destination> spool_destination(const std::string& path)
{
    // The destination is the only owner of this spool, so dropping it before finish also removes
    // the unfinished file.
    return std::make_unique<Recorder>(std::make_shared<Spool>(), nullptr, path);
}

}
