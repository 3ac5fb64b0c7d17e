// Saved prints: the session and the layout once, then each page's bands with their values as texts. One is
// written page by page and can be read meanwhile, so that a long print is seen before it ends.
#pragma once

#include "kt4/printing/fields.h"

#include <functional>

namespace printing {

inline constexpr Code spool_type = id("PMSP");

// The code that a page shows at some point, and the conversion that names its archives.
struct ClickRegion {
    Code item = 0;
    std::string value;  // as stored
    int conversion = 0;
};

class Spool {
public:
    Spool() = default;
    ~Spool();  // one that was never saved leaves no file
    Spool(const Spool&) = delete;
    Spool& operator=(const Spool&) = delete;

    // ---- Writing

    Result create(const std::string& path);  // it takes its place when it is saved
    Result create_temporary();               // without a name: it goes with the program, however that ends
    Result add_session(const PrintSession& session);
    void open_page(const PrintSession& session);
    void add_band(const PrintSession& session, const PlacedBand& band);
    Result close_page();
    Result save();

    // ---- Reading. Pages count from 1; one that isn't there, or is damaged, answers bad_argument.

    // outside_range for one that was never finished, bad_argument for any other file.
    Result open(const std::string& path);
    int pages() const { return static_cast<int>(index.size()); }
    Size paper() const { return {paper_place.width(), paper_place.height()}; }
    const std::string& title() const { return information; }

    struct ReadPage {
        int number = 0;  // as printed on it
        platform::Page marks;
        std::vector<std::pair<Rect, ClickRegion>> regions;

        const ClickRegion* region_at(Point point) const;
    };
    Result read_page(int page, ReadPage& read);

private:
    struct Entry {
        std::size_t offset = 0;  // from the first page
        std::size_t length = 0;
        std::size_t bands = 0;
    };
    struct Header;

    Result append(std::span<const std::byte> bytes);
    Result read(std::size_t at, std::size_t length, std::vector<std::byte>& bytes) const;
    Result read_session(const Header& header);
    Result read_index(const Header& header);
    Result read_pictures(const Header& header);
    void add_regions(const Module& band, const Rect& place, ReadPage& read);

    int file = -1;
    std::string final_path;  // until it is saved
    std::size_t end = 0;     // of the file
    std::size_t first_page_at = 0;
    std::vector<Entry> index;
    std::vector<std::byte> written_page;
    std::size_t written_bands = 0;

    std::string information;
    Kt2DateTime created;
    Rect paper_place;
    Rect page_place;
    PageLayout layout;
    Pictures pictures;
};

// Records a print in a spool that has been created. `page_done` hears of each page, and may end the print.
std::unique_ptr<Destination> spool_destination(
    std::shared_ptr<Spool> spool, std::function<Result()> page_done = {});
std::unique_ptr<Destination> spool_destination(const std::string& path);

}
