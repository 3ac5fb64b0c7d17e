// Every band of every layout, filled with the longest values of its fields. A new layout is taken in by
// itself. With NORVO_PICTURES=FOLDER each layout leaves a picture there.
#include "kt4/base/convert.h"
#include "kt4/printing/stored_layout.h"
#include "norvo/prints/bar_codes.h"
#include "norvo/prints/page_styles.h"
#include "rules/record.h"
#include "tests/norvo/desk_fixture.h"
#include "tests/prints/printed.h"

namespace norvo {

using namespace printing;

namespace {

// Loads the layouts found in the resource store one after another, prints their bands into pages
// kept in memory, and measures the texts on those pages. Data goes from fill_with_longest into the
// modules' records, through a print session into a vector of pages, and from there to check. The
// session calls depend on their order: set up, open, use the layout, fill the records, open a
// page, print, flush, close.
constexpr std::string_view lire = "1";  // no other value shows so

// Writes one field's value straight into the bytes of its module's record, so the item's offset
// and length must lie within that record. The type decides the form; a type not named here leaves
// its bytes as they were.
void fill_with_longest(const Kt2DataItem& item, std::span<std::byte> record)
{
    const auto value = record.subspan(item.offset, item.length);
    std::string words;
    // Runs until there are at least as many characters as the field has bytes, so that the cut
    // below yields a full field. Short fields get a word without blanks, which can't wrap.
    while (words.size() < item.length)
        words += item.length <= 16 ? "C8" : "Cooperativa Emiliana di Consumo ";
    if (item.type == item_type::text) {
        // The closing "e" makes a cut end visible in a picture. A field of 6 gets "C8C8Ce".
        stored::put_text(value, words.substr(0, item.length - 1u) + "e");
    } else if (item.type == item_type::date) {
        stored::put_word(value, Kt2ToDate(2028, 12, 28));
    } else if (item.type == item_type::integer) {
        // The figures fit the signed size they go into: 88 one byte, 8888 two, 8888888 four.
        stored::put_number(value, item.length >= 4 ? 8888888 : item.length == 2 ? 8888 : 88);
    } else if (item.type == item_type::raw) {
        stored::put_number(value, 2);
    } else if (item.type == item_type::fixed) {
        // The second argument counts decimals, so 8 bytes hold -88888888,88, 6 bytes hold
        // -888888,88 and shorter ones 100,00. The minus sign takes room too.
        const rules::Dec figure(item.length >= 8 ? -8888888888 : item.length >= 6 ? -88888888 : 10000, 2);
        (item.repeat == 2 ? rules::Dec(1) : figure).store(value);
        // A pair has its second amount right behind the first. The first was set to 1, which check
        // looks for as a sign that the wrong half was printed.
        if (item.repeat == 2)
            figure.store(record.subspan(item.offset + item.length, item.length));
    }
}

class Layouts : public Desk {
protected:
    static std::vector<Code> all()
    {
        std::vector<Code> ids;
        for (auto walk = SRFirst(layout_resource, store_flag::any); SRNext(veltosrb, walk) == 0;)
            ids.push_back(static_cast<Code>(walk.header.id));
        return ids;
    }

    // Its bands in their order; each header and footer as what it is.
    static std::vector<platform::Page> sample_of(PageLayout& layout)
    {
        // Declared before the session, whose destination refers to it, and therefore destroyed
        // after it.
        std::vector<platform::Page> pages;
        PrintSession session;
        PMInitPrintSession(session, layout.name);
        PMSetDrawProc(BarCodeProc);
        Kt2SetDollarVar('E', 2);
        set_page(session, page_style(Medium::pdf, layout.landscape()), layout);
        EXPECT_EQ(PMOpenPrintSession(session, page_destination([&](platform::Page&& page) -> Result {
            pages.push_back(std::move(page));
            return 0;
        })),
            0);
        EXPECT_EQ(PMUseLayout(session, layout), 0);
        PMSetPageNumber(session, 8887);
        // The records are filled before a page opens, so that a header or footer which comes with
        // the page finds its values there.
        for (Module& module : layout.modules)
            for (const Kt2DataItem& item : module.items)
                fill_with_longest(item, module.record);
        EXPECT_EQ(PMOpenPage(session), 0);
        // Floating bands flow down the page one after another. The footer is left out because it
        // isn't a band to be placed by hand.
        for (const Module& module : layout.modules)
            if (module.floats() && module.id != layout.footer) {
                EXPECT_GE(PMKmPrint(session, module.id), 0);
            }
        EXPECT_GE(PMKmFlush(session, 0), 0);
        // Kept before the loop below, which opens and closes pages itself. If the flow began a
        // page, header and footer have had their turn; if not, they are printed below like other
        // fixed bands.
        const bool began = session.page_begun;
        for (const Module& module : layout.modules)
            if (!module.floats() && (!began || (module.id != layout.header && module.id != layout.footer))) {
                // A fixed band gets a fresh page, or it would lie over the one before it and check
                // would report texts that touch.
                EXPECT_TRUE(PMClosePage(session).ok() && PMOpenPage(session).ok()
                    && PMPrint(session, module.id).ok());
            }
        EXPECT_TRUE(PMClosePage(session).ok() && PMClosePrintSession(session).ok());
        return pages;
    }

    static void check(const platform::Page& page, int margin)
    {
        constexpr double smallest_readable = 4.5;
        const Rect room = Rect {0, 0, page.paper.height, page.paper.width}.inset(margin, margin);
        for (auto text = page.texts.begin(); text != page.texts.end(); ++text) {
            const std::string words = to_utf8(text->text);
            // The part a box shares with the printable area equals the box itself just when
            // nothing sticks out.
            EXPECT_EQ(text->box.common(room), text->box) << "outside the page: " << words;
            EXPECT_FALSE(words.starts_with("****")) << "a figure has no room";
            EXPECT_NE(words, lire) << "lire in a print in euro";
            // A line is taken as 1.25 times the font size: a box 25 high with a font of 10 has 2
            // lines.
            const int lines
                = text->wraps ? static_cast<int>(text->box.height() / (1.25 * text->font.size)) : 1;
            // The share of its width that the text can keep. A text 200 wide in one line of 100
            // gives 0.5, so a font of 10 shrinks to 5 and passes; at 250 wide it shrinks to 4,
            // below the limit of 4.23.
            const double squeezed = lines * text->box.width() / platform::text_width(text->text, text->font);
            EXPECT_GE(squeezed * text->font.size, smallest_readable * 0.94) << "too small to read: " << words;
            // Stops at the text itself, so each pair is compared once.
            for (auto other = page.texts.begin(); other != text; ++other)
                EXPECT_FALSE(text->box.touches(other->box)) << words << " lies over " << to_utf8(other->text);
        }
    }
};

}

TEST_F(Layouts, hold_their_longest_values)
{
    xx_do_local_set({});
    // Without this a store that yields no layouts would let the loop below pass with nothing
    // tested.
    ASSERT_GT(all().size(), 20u);
    for (const Code code : all()) {
        SCOPED_TRACE("layout " + code_text(code));
        PageLayout layout;
        ASSERT_EQ(PMLoadPageLayout(veltosrb, code, layout), 0);
        const auto pages = sample_of(layout);
        ASSERT_FALSE(pages.empty());
        for (const platform::Page& page : pages)
            check(page, layout.margin);
        if (const char* folder = std::getenv("NORVO_PICTURES"))
            platform::save_page_picture(pages[0], std::string(folder) + "/" + code_text(code) + ".png");
    }
}

}
