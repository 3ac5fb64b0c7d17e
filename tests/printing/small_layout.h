// A layout of a header, a row and a footer, and a print of numbered rows with it.
#pragma once

#include "kt4/base/memory.h"
#include "kt4/base/text.h"
#include "kt4/printing/destinations.h"

#include <gtest/gtest.h>

namespace printing {

inline constexpr Code head = id("HEAD");
inline constexpr Code row = id("RIGA");
inline constexpr Code foot = id("FOOT");
inline constexpr Code number_item = id("NUMB");
// The paper is 120 high and the page inside its margins 100, room for ten bands, of which header
// and footer take two.
inline constexpr int rows_of_a_page = 8;  // of 10 points, between a header and a footer on 100

// The place is given as top, left, bottom, right.
inline BandField words(std::string text, Rect place)
{
    return {field_kind::text, 0, place, static_cast<Kt2DisplayItem>(text.size()), {}, text};
}

// Its name, and beside it a value.
inline Module small_band(Code name, std::uint32_t flags, std::int32_t value)
{
    // The record has just the four bytes of number_item, at offset 0. The parameter value becomes
    // the kind of the second field: the code of an item, or field_kind::page_number.
    return {.id = name,
        .flags = flags,
        .designed = {0, 0, 10, 100},
        .lines = 1,
        .font = {.size = 8},
        .items = {{number_item, item_type::integer, 4, 0}},
        .record = std::vector<std::byte>(4),
        .fields = {words(code_text(name), {0, 0, 0, 40}),
            {value, field_flag::click_region | field_flag::bottom_border, {0, 50, 0, 0}, 6 | 7 << 16}}};
}

// The page destination made by open holds a pointer to this object, so the object must stay where
// it is from then on. Changes to layout and paper belong before open.
class SmallPrint {
public:
    SmallPrint()
    {
        layout.modules = {small_band(head, 0, field_kind::page_number),
            small_band(row, module_flag::floats | module_flag::exported, number_item),
            small_band(foot, module_flag::floats, number_item)};
        PMInitPrintSession(session, "Prova");
        session.paper = {0, 0, 120, 320};
        session.page = session.paper.inset(10, 10);
    }

    void open(std::unique_ptr<Destination> destination = {})
    {
        // Without a destination, finished pages are collected in pages.
        if (!destination)
            destination = page_destination([this](platform::Page&& page) -> Result {
                pages.push_back(std::move(page));
                return 0;
            });
        ASSERT_EQ(PMOpenPrintSession(session, std::move(destination)), 0);
        ASSERT_EQ(PMUseLayout(session, layout), 0);
        ASSERT_EQ(PMOpenPage(session), 0);
    }

    // Puts the number into the row's record first and then prints the body of the layout.
    Result print_row(int number)
    {
        store_little<std::int32_t>(pm_find_id(layout, row)->record.data(), number);
        return PMKmPrint(session, body_module);
    }

    // Flushes, closes the page and then the session, going on after a failure so that the session
    // gets closed in any case. What went wrong is asked for at the end, from PMGetPrintError,
    // which isn't told a session.
    Result end(int flags = 0)
    {
        ignore(PMKmFlush(session, flags), "it is the print error now");
        ignore(PMClosePage(session), "it is the print error now");
        ignore(PMClosePrintSession(session), "it is the print error now");
        return PMGetPrintError(true);
    }

    // A failing row doesn't stop the loop; its error comes out of end.
    Result run(int rows, std::unique_ptr<Destination> destination = {})
    {
        open(std::move(destination));
        for (int number = 1; number <= rows; ++number)
            ignore(print_row(number), "it is the print error now");
        return end();
    }

    PageLayout layout {.flags = layout_flag::body_between, .header = head, .footer = foot, .body = row};
    PrintSession session;
    std::vector<platform::Page> pages;
};

}
