// One print, from the print window to its last page. See doc/prints.md.
//
//   using namespace layouts::LICE;
//   Report report(layout, {.steps = get_num_in_file(DBCE::code)});
//   if (!report)
//       return;
//   auto row = report.band(ROCE);
//   auto assets = scan(DBCE::by_number());
//   for (const auto& asset : report.walk(assets))
//       report.print(row.fill(asset));
//   report.finish();
//
// After a stop or a failure nothing more is printed and walks end, so a report needs no checks of its own.
// The person has been told whatever went wrong.
#pragma once

#include "kt4/base/error.h"
#include "norvo/prints/band.h"

#include <memory>
#include <vector>

namespace printing {
struct PrintSession;
}

namespace norvo {

struct PrintOrder {
    std::int32_t steps = 1;  // of the progress bar
    Code action = 0;   // whose name is the print's, and that may fix its currency; 0 = the layout's code
    Code session = 0;  // what abort_print_session knows it by; 0 = the action
    Code layout = 0;   // another one with the same fields and bands
    int printer = 1;   // proposed, of the four in the settings
    bool definitive = false;  // it counts only on paper: the print window says so
    bool to_viewer = false;   // at once, without the print window
    std::string pdf;          // or at once into this file
    std::string name;         // of the print and its file; else the action's, or the layout's title
    std::string table;        // at once into this text file, with tabs
};

// How the last page, or any other, ends.
enum class PageEnd {
    footer_follows,   // right under the last band
    footer_in_place,  // where the layout has it
    rest_cancelled,   // so too, and a line crosses the room that is left over it
    filled,           // with the borders of empty rows
};

// Bands with the values that they had, one under the other, to be printed later.
class BandStack {
public:
    template <class Of> void add(const Band<Of>& band)
    {
        ids.push_back(band.id);
        values.emplace_back(band.image.data.begin(), band.image.data.end());
    }

private:
    friend class BasicReport;
    std::vector<Code> ids;
    std::vector<std::vector<std::byte>> values;
};

class BasicReport {
public:
    ~BasicReport();  // without finish() nothing of it stays
    BasicReport(const BasicReport&) = delete;
    BasicReport& operator=(const BasicReport&) = delete;

    explicit operator bool() const;  // false: cancelled, another print runs, or it failed

    // ---- The page head. The header is printed with a page's first band: changes show from the next page on.

    void set_title(std::string_view title);  // instead of the layout's
    void set_selection(std::string_view words);

    // ---- What only a firm's own layout shows: any field of the cards that the next bands are about

    // They stand in every band until the next card of the same archive.
    void show_card(Code archive, std::span<const std::byte> card);
    template <class Of, class Storage> void show_card(const BasicRecord<Of, Storage>& card)
    {
        show_card(Of::code, card.bytes());
    }
    // Read only where the layout names one of its fields.
    template <class Of> void show_card(const KeyValue<Of>& key)
    {
        if (shows_cards_of(Of::code))
            show_card(find_record(key));
    }

    // ---- Progress

    bool step();                     // one more is done; false once the print is to stop
    void phase(std::int32_t steps);  // the bar begins anew
    bool stopped() const;
    void fail(Result why);  // a failure ends the print, and is told at its end

    // The items of a range that has a name, each a step. A scan that can't be read to its end fails the
    // print.
    template <class Range> auto walk(Range& range) { return Walk<Range>(*this, range); }

    // ---- Pages

    bool has_printed() const;                               // any band
    void new_page(PageEnd end = PageEnd::footer_in_place);  // nothing on a page that is still empty
    void use_layout(Code id);  // another with the same fields, for the page that begins; 0 = the print's own
    int page_number() const;
    void set_page_number(int number);  // of the current page
    void set_columns(int columns, int width = 0);
    void no_header();
    void end_groups();  // what follows but for totals has none of their headings
    // What closes a document, however long: the columns side by side at the bottom of the body and `across`
    // over them, on a new page unless all fits. The first band of `across` stays up, under the last row. What
    // is too high for any page is parted: the columns follow on the next one.
    void print_at_bottom(
        const BandStack& across, std::span<const BandStack> columns, PageEnd end = PageEnd::footer_in_place);
    // Called before the document's last rows: they begin a new page unless that fits under them here. So it
    // never stands on a page without rows.
    void keep_with_bottom(
        std::span<const Code> rows, const BandStack& across, std::span<const BandStack> columns);

    // ---- The end

    void say_when_empty(std::string_view words);  // in place of the usual, that nothing suits the selection

    // True when all its pages went out. A print without any band says that nothing was found.
    bool finish(PageEnd end = PageEnd::footer_follows);
    // Of a print that is stored as made: true when it was whole, and went to paper or was forced. The person
    // hears why nothing is stored after any other.
    bool finish_definitive(PageEnd end = PageEnd::footer_follows);

    bool in_euro() const;  // the currency that its amounts are shown in
    bool on_paper() const;
    printing::PrintSession& session();

protected:
    BasicReport(Code layout, std::size_t record_length, const PrintOrder& order);

    Kt2Image image_of(Code band);
    bool print_band(Code band);
    bool has_room(std::span<const Code> bands);
    void leave_room_for(std::vector<Code> bands);
    void add_heading(Code band);
    void prefer(Code header, Code footer);
    void embolden(Code band, bool bold);

    static constexpr Code same = static_cast<Code>(-1);

    bool shows_cards_of(Code archive) const;

private:
    template <class Range> class Walk {
    public:
        Walk(BasicReport& report, Range& range)
            : report(report)
            , range(range)
        {
        }

        template <class Place> struct Step {
            Walk& walk;
            Place place;
            decltype(auto) operator*() { return *place; }
            void operator++() { ++place; }
            bool operator==(std::default_sentinel_t) const { return walk.ends_at(place); }
        };
        auto begin() { return Step<decltype(range.begin())> {*this, range.begin()}; }
        std::default_sentinel_t end() const { return {}; }

    private:
        bool ends_at(const auto& place)
        {
            if (!(place == range.end()))
                return !report.step();
            if constexpr (requires { range.result(); })
                report.fail(range.result());
            return true;
        }

        BasicReport& report;
        Range& range;
    };

    void begin_layout();
    void close();
    void print_headings_before(Code band);
    int height_of(std::span<const Code> bands);
    int tallest_of(std::span<const BandStack> columns);
    void print_stacked(const BandStack& stack, std::size_t index);

    struct State;
    const std::unique_ptr<State> state;
};

// For records whose fields are known only by their ids.
class PlainReport final : public BasicReport {
public:
    PlainReport(Code layout, const PrintOrder& order)
        : BasicReport(layout, 0, order)
    {
    }

    // In a band of its own, or in the layout's body and in those of its further lines, R0.. to R9.., that say
    // something.
    void print(Code archive, std::span<const std::byte> record, Code band = 0);
};

template <class Of> class Report : public BasicReport {
public:
    using Name = BandName<Of>;

    explicit Report(LayoutName<Of>, const PrintOrder& order = {})
        : BasicReport(Of::code, Of::length, order)
    {
    }

    // It begins blank, but for the fields of the company's own record.
    Band<Of> band(Name name) { return {name.id, image_of(name.id)}; }
    // On a new page or column when it has no room. False once the print is to stop. Add a row to the footer's
    // totals after printing it: it may have ended the page.
    bool print(Name name) { return print_band(name.id); }

    template <class... Names> bool fits(const Names&... names)
    {
        return has_room(std::array {Name(names).id...});
    }
    // A new page unless they all fit on this one.
    template <class... Names> void keep_together(const Names&... names)
    {
        if (!fits(names...))
            new_page();
    }
    void keep_together(const std::vector<Code>& bands)
    {
        if (!has_room(bands))
            new_page();
    }
    // What ends the print, line by line, where that is more than totals that follow each other in the layout:
    // rows leave it room, so that none of it opens a page.
    template <class... Names> void ends_with(const Names&... names) { leave_room_for({Name(names).id...}); }
    // Over the rows of a group, on the same page as the first of them. The pages that the group goes on to
    // begin with it too, and with "(segue)" behind its name. A group ends where its band comes again.
    template <class... Names> void print_heading(const Band<Of>& heading, const Names&... rows)
    {
        keep_together(heading, rows...);
        print(heading);
        repeat_on_next_pages(heading);
    }
    // The same for what goes with the heading, as its band is by then.
    void repeat_on_next_pages(Name name) { add_heading(name.id); }

    // Instead of the layout's first band with that role.
    void use_header(Name name) { prefer(name.id, same); }
    void set_bold(Name name, bool bold) { embolden(name.id, bold); }
};

}
