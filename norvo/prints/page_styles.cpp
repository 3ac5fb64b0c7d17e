/*
 * Keeps one page style for each kind of medium and orientation in `styles`, and works out from it
 * the paper and page of a print session. restore_page_styles fills the map from the settings and
 * save_page_styles writes it back; between them the other functions work on the map alone, except
 * that forget_styles_of_orientations also deletes from the settings.
 */
#include "norvo/prints/page_styles.h"

#include "kt4/files/store.h"
#include "kt4/forms/stored_image.h"
#include "norvo/session/configuration.h"

namespace norvo {

static constexpr Code style_resource = id("PAGE");

// The ids of their resources.
enum Kind { general = 1, portrait_paper, landscape_paper, portrait_pdf, landscape_pdf };
static std::map<int, PageStyle> styles;

// Without the configured choice, paper has one kind for both orientations; PDF has two in either
// case.
static Kind kind_of(Medium medium, bool landscape)
{
    if (medium == Medium::pdf)
        return landscape ? landscape_pdf : portrait_pdf;
    if (!configured(configuration::style_for_each_orientation))
        return general;
    return landscape ? landscape_paper : portrait_paper;
}

PageStyle page_style(Medium medium, bool landscape)
{
    // Paper without a style for its orientation takes the general one, and what is still not found
    // gets the defaults of PageStyle.
    auto found = styles.find(kind_of(medium, landscape));
    if (found == styles.end() && medium == Medium::paper)
        found = styles.find(general);
    PageStyle style = found == styles.end() ? PageStyle() : found->second;
    // A style may come from the other orientation: 595 by 842 asked for as landscape becomes 842
    // by 595. The margins stay on their sides.
    if ((style.paper.width > style.paper.height) != landscape)
        std::swap(style.paper.width, style.paper.height);
    return style;
}

void set_page_style(Medium medium, bool landscape, const PageStyle& style)
{
    styles[kind_of(medium, landscape)] = style;
    // Portrait also becomes the general style, so that landscape paper has something to fall back
    // on.
    if (medium == Medium::paper && !landscape)
        styles[general] = style;
}

Size set_page(PrintSession& session, const PageStyle& style, const printing::PageLayout& layout)
{
    const Rect& margins = style.margins;
    const Rect paper {0, 0, style.paper.height, style.paper.width};
    const Rect page = paper.inset(layout.margin, layout.margin)
                          .common({margins.top, margins.left, paper.bottom - margins.bottom,
                              paper.right - margins.right});
    const auto enlarged = [&](const Rect& place) {
        const int wanted = std::max(layout.width, page.width());
        // Rounds up. With a page 585 wide and a layout of 650, a paper width of 595 becomes (595 *
        // 650 + 584) / 585 = 662, and the page itself exactly 650. If the page is wide enough,
        // `wanted` is its own width and nothing changes.
        const auto larger = [&](int length) { return (length * wanted + page.width() - 1) / page.width(); };
        return Rect {larger(place.top), larger(place.left), larger(place.bottom), larger(place.right)};
    };
    // Margins that leave no page are ignored: the whole paper is used, and nothing is divided by a
    // width of 0.
    session.paper = page.empty() ? paper : enlarged(paper);
    session.page = page.empty() ? paper : enlarged(page);
    return style.paper;
}

// ---- Keeping them

static constexpr std::size_t style_length = 12;

// One function for both directions, so that reading and writing can't differ: an image made from
// stored bytes fills the style, one made from a length takes it in.
static void transfer(forms::Image& image, PageStyle& style)
{
    image.value<std::int16_t>(0, style.paper.width);
    image.value<std::int16_t>(2, style.paper.height);
    image.rect(4, style.margins);
}

void restore_page_styles(const SRResFile& settings)
{
    styles.clear();
    for (int kind = general; kind <= landscape_pdf; ++kind) {
        std::span<const std::byte> stored;
        // A missing or wrongly sized resource leaves its kind out of the map, so page_style falls
        // back.
        if (!SRLoadResource(settings, style_resource, kind, stored).ok() || stored.size() != style_length)
            continue;
        forms::Image image(stored);
        PageStyle style;
        transfer(image, style);
        if (style.paper.width > 0 && style.paper.height > 0)
            styles[kind] = style;
    }
}

Result save_page_styles(SRResFile& settings)
{
    for (auto& [kind, style] : styles) {
        forms::Image image(style_length);
        transfer(image, style);
        if (const Result added = SRAddResource(settings, style_resource, kind, image.take()); !added.ok())
            return added;
    }
    return 0;
}

Result forget_styles_of_orientations(SRResFile& settings)
{
    for (const Kind kind : {portrait_paper, landscape_paper}) {
        // Erased from the map as well, or the next save would write it back.
        styles.erase(kind);
        std::span<const std::byte> stored;
        if (!SRLoadResource(settings, style_resource, kind, stored).ok())
            continue;
        if (const Result deleted = SRDeleteResource(settings, style_resource, kind); !deleted.ok())
            return deleted;
    }
    return 0;
}

}
