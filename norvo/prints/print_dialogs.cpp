/*
 * Asks for a printer, copies and a range of pages, and keeps the page styles that prints are laid
 * out with. ask_for_paper waits for its panel and turns the answers into an order, while
 * do_page_setup only opens the other panel, which stores its style when it is run. Styles are held
 * in points and the panel speaks in millimetres, so start and run convert in opposite directions.
 */
#include "norvo/prints/print_dialogs.h"

#include "common/prints.h"
#include "norvo/prints/panel.h"
#include "norvo/session/preferences.h"
#include "norvo/session/session.h"
#include "panels/PGST.h"
#include "panels/PRJB.h"

#include <cmath>

namespace norvo {

namespace {

class PaperQuestion final : public Panel<PRJB::Options> {
public:
    explicit PaperQuestion(std::vector<std::string> printers)
        : printers(std::move(printers))
    {
    }

    const std::string& printer() const { return printers.at(static_cast<std::size_t>(options.printer) - 1); }
    Result run(const Options&) override
    {
        // Remembered by name, since a printer's number can change when the list does.
        used_last = printer();
        return 0;
    }

private:
    void start() override
    {
        offer(options.printer, printers);
        const auto last = std::ranges::find(printers, used_last);
        // The option counts from 1: a name found at index 2 gives 3. A name that is no longer in
        // the list gives 1.
        options.printer = last == printers.end() ? 1 : static_cast<int>(last - printers.begin()) + 1;
    }

    Refusal check() override
    {
        constexpr int most_copies = 99;
        if (options.copies < 1 || options.copies > most_copies)
            return {refusal::copies_out_of_range, options.copies};
        if (platform::printer_has_stopped(printer()))
            return {warning::printer_stopped, options.printer};
        return {};
    }

    static inline std::string used_last;
    const std::vector<std::string> printers;
};

// In the order of the panel.
constexpr Size papers[] = {{595, 842}, {842, 1191}, {420, 595}, {612, 792}};
constexpr double points_a_millimetre = 72 / 25.4;

int points(int millimetres)
{
    return static_cast<int>(std::lround(millimetres * points_a_millimetre));
}

int millimetres(int points)
{
    return static_cast<int>(std::lround(points / points_a_millimetre));
}

class PageSetup final : public Panel<PGST::Options> {
public:
    Result run(const Options& wanted) override
    {
        const Size upright = wanted.paper == PGST::Paper::other
            ? Size {points(wanted.width), points(wanted.height)}
            : papers[static_cast<int>(wanted.paper) - 1];
        set_page_style(medium(), landscape(),
            {upright,
                {points(wanted.top), points(wanted.left), points(wanted.bottom), points(wanted.right)}});
        close();
        return change_preferences(save_page_styles);
    }

private:
    Medium medium() const { return options.medium == PGST::Medium::pdf ? Medium::pdf : Medium::paper; }
    bool landscape() const { return options.orientation == PGST::Orientation::landscape; }

    void start() override
    {
        const PageStyle style = page_style(medium(), landscape());
        // Sorted because the table holds upright sizes: 842 by 595 is looked up as 595 by 842 and
        // gives paper 1. A size that isn't there gives 5, one past the last.
        const auto [width, height] = std::minmax(style.paper.width, style.paper.height);
        options.paper
            = static_cast<PGST::Paper>(std::ranges::find(papers, Size {width, height}) - papers + 1);
        options.width = millimetres(width);
        options.height = millimetres(height);
        options.top = millimetres(style.margins.top);
        options.left = millimetres(style.margins.left);
        options.bottom = millimetres(style.margins.bottom);
        options.right = millimetres(style.margins.right);
    }

    void rules() override
    {
        // Medium and orientation together choose the style, so a change of either loads that style
        // over whatever stood in the fields. It comes first because start also sets the paper that
        // is tested below.
        if (changed(options.medium) || changed(options.orientation))
            start();
        const bool other = options.paper == PGST::Paper::other;
        if (!other) {
            options.width = millimetres(papers[static_cast<int>(options.paper) - 1].width);
            options.height = millimetres(papers[static_cast<int>(options.paper) - 1].height);
        }
        enable(options.width, other);
        enable(options.height, other);
    }

    Refusal check() override
    {
        constexpr int least_room = 20;
        constexpr int largest = 2000;
        for (const std::int32_t* side : {&options.width, &options.height})
            if (*side < least_room || *side > largest)
                return {refusal::paper_out_of_range, *side};
        // Measured on the shorter side, so that the margins fit in both directions. With a side of
        // 210 the room is 190: a margin of 95 passes and 96 doesn't, and two opposite ones at the
        // limit still leave 20.
        const int room = std::min(options.width, options.height) - least_room;
        for (const std::int32_t* margin : {&options.top, &options.bottom, &options.left, &options.right})
            if (*margin < 0 || 2 * *margin > room)
                return {refusal::margins_leave_no_room, *margin};
        return {};
    }
};

}

std::optional<PaperOrder> ask_for_paper(Size paper, const std::string& title)
{
    std::vector<std::string> printers = platform::printer_names();
    if (printers.empty()) {
        GenericAlert(MGetString(id("PRns")), 1, id("cont"));
        return {};
    }
    PaperQuestion question(std::move(printers));
    if (!question.ask())
        return {};
    const auto [from, to] = question.options.pages;
    PaperOrder order {{question.printer(), question.options.copies, paper, title}};
    // One open end is enough for a range: 0 to 5 becomes 1 to 5, and 3 to 0 becomes 3 to
    // INT32_MAX. With both at 0 the order keeps its zeros.
    if (from > 0 || to > 0) {
        order.first_page = std::max(from, 1);
        order.last_page = to > 0 ? to : INT32_MAX;
    }
    return order;
}

// Without a company there is no user to ask a right of.
void do_page_setup()
{
    if (!company_is_open() || permitted_from_id(PGST::Options::code, right::any))
        open_panel(std::make_unique<PageSetup>());
}

}
