/*
 * Keeps a window in step with the open card: the objects seen for its type and page, the caret,
 * the currency shown and the words around the forms. show_card() starts afresh for a card and
 * clears what was remembered of the one before. Most changes only call changed(); the heading is
 * then rebuilt in refresh(), which has to be called again and again, also to let the note of a
 * save expire. set_text() remembers what each object shows and passes on only differences.
 */
#include "norvo/cards/card_view.h"

#include "kt4/base/memory.h"
#include "kt4/base/text.h"
#include "kt4/forms/form_notes.h"
#include "kt4/windows/object_calls.h"
#include "kt4/windows/text_room.h"
#include "norvo/cards/help.h"
#include "norvo/session/field_text.h"
#include "rules/settings.h"

#include <algorithm>

namespace norvo {

static constexpr Code types_object = id("TIPO");
static constexpr Code buttons_object = id("buts");
static constexpr Code notes_object = id("NOTE");
static constexpr Code row_tools_object = id("rbut");
static constexpr Code status_object = id("STAT");

CardView::CardView(OpenCard& card, Window* window, WMRecord* record)
    : card(card)
    , window(window)
    , record(record)
{
}

// ---- Types and pages

// Each type has its own: 'PAG1', 'PAG2'.
Code CardView::of_type(const char (&name)[4], int type) const
{
    // Type 0 stands for the card's own: "PAG" with 2 gives 'PAG2'. One digit is all there is room
    // for, so types run from 1 to 9.
    const char whole[]
        = {name[0], name[1], name[2], static_cast<char>('0' + (type ? type : card.logic->type())), 0};
    return load_big<Code>(whole);
}

int CardView::pages() const
{
    // A card without parts still has one page. Parts on page 0 are seen on every page and don't
    // add to the count.
    int last = 1;
    for (const CardForms::Part& part : card.forms().parts())
        last = std::max(last, part.place.page);
    return last;
}

void CardView::show_objects()
{
    const auto show = [this](Code object, bool seen) { WMShowIf(record, object, seen); };
    int type = 0;
    // Goes through the other types too, so that their objects are hidden. Types are counted from 1
    // in the order of the definition.
    for (const CardType& other : card.archive.definition->types) {
        const bool is_shown = ++type == card.logic->type();
        for (const CardForm& form : other.forms)
            show(form.object, is_shown && (form.page == 0 || form.page == page));
        show(of_type("PAG", type), is_shown);
        const auto rows = std::ranges::find(other.forms, FormRole::rows, &CardForm::role);
        const bool has_rows = rows != other.forms.end() && rows->page == page;
        show(of_type("RIG", type), is_shown && has_rows);
        // All types share this object, so only the shown one may set it; a later type would
        // otherwise undo it.
        if (is_shown)
            show(row_tools_object, has_rows);
    }
    // The pages are bits here: page 3 is 1 << 2, which is 4.
    WMSetValue(record, of_type("PAG"), 1 << (page - 1));
}

void CardView::focus_first()
{
    // Takes the first part of this page that accepts the caret. Parts on page 0 aren't tried.
    for (const CardForms::Part& part : card.forms().parts())
        if (part.place.page == page && WM_Focus(window, record, part.place.object))
            return;
}

void CardView::show_card()
{
    // The caret leaves before page and objects change under it.
    WM_Focus(window, record, 0);
    page = 1;
    left_at.clear();
    saved_at = 0;  // it was said of the card before
    show_objects();
    names.forget();
    changed();
    WMSetValue(record, types_object, card.logic->type());
    WMEnable(record, types_object, card.state() == CardState::adding);
    // Whoever may not modify can still open notes that exist. A card being added has no notes
    // button yet, nor has one whose logic keeps the notes itself.
    const bool notes = card.state() != CardState::adding && !card.logic->keeps_notes()
        && (card.has_notes() || get_permission(card.archive.code, right::modify));
    WMEnableButtons(record, notes_object, notes);
    constexpr int way_out = 2;
    const char* title = card.state() == CardState::viewing ? "C&hiudi" : nullptr;
    WMSetButtonTitle(record, buttons_object, way_out, title);
    focus_first();
}

// The caret comes back to where it was on that page. On the page that is shown it leads from the rows back to
// the first field.
void CardView::turn_to(int wanted)
{
    // Must be read before the focus is dropped; afterwards there is no caret to remember.
    const Caret before = caret();
    const bool may_leave = WM_Focus(window, record, 0);
    const bool turns = may_leave && wanted != page;
    if (turns) {
        // Stored under the old page, so this has to precede the change of page. If the field
        // refuses to be left, neither happens.
        left_at[page] = before;
        page = wanted;
    }
    show_objects();
    if (turns && left_at[page].object)
        return_to(left_at[page]);
    else if (may_leave)
        focus_first();
}

void CardView::turn_by(int step)
{
    // Wraps at both ends: of 3 pages, -1 from page 1 gives (0 - 1 + 3) % 3 + 1 = 3, and +1 from
    // page 3 gives 1. A step further back than pages() would go negative.
    turn_to((page - 1 + step + pages()) % pages() + 1);
}

// ---- The caret

CardView::Caret CardView::caret() const
{
    for (const CardForms::Part& part : card.forms().parts())
        if (part.form && FMActiveField(*part.form))
            return {part.place.object, FMActiveField(*part.form)};
    return {};
}

FMDesc* CardView::form_with_caret() const
{
    const CardForms::Part* part = card.forms().part_in(caret().object);
    return part ? part->form.get() : nullptr;
}

bool CardView::leave_field()
{
    constexpr int field_alone = 1;
    FMDesc* form = form_with_caret();
    // True when the caret may go, which includes there being none. A positive result means that
    // the field holds on to it.
    return !form || FMEndaccept(*form, field_alone) <= 0;
}

void CardView::return_to(Caret before)
{
    // Does nothing if a field has the caret by now. If the old place no longer accepts it, the
    // first field gets it.
    if (before.object && !caret().object && !WM_Focus(window, record, before.object, before.field))
        focus_first();
}

void CardView::go_to(FieldId field, int row)
{
    const CardForms::Part* part = card.forms().part_with(field);
    if (!part || !part->form)
        return;
    // The page comes first, since the field's object may be hidden until then.
    if (part->place.page && part->place.page != page)
        turn_to(part->place.page);
    // Row 0 means the last one, and the place just behind the last is allowed. With 4 rows, 0
    // leads to 4 and 9 to 5; with none, both lead to 1.
    if (part->rows)
        part->rows->go_to(
            (*part->rows)[std::clamp(row ? row : part->rows->count(), 1, part->rows->count() + 1)], field);
    WM_Focus(window, record, part->place.object, FMFieldNumber(*part->form, field));
}

// ---- Lire and euro

std::string shown_currency_in_words()
{
    return MGetString(shown_currency() == rules::Currency::lire ? id("INLI") : id("INEU"));
}

void CardView::switch_currency()
{
    other_currency = !other_currency;
    show_amounts(other_currency ? AmountsIn::other_currency : AmountsIn::own_currency);
    card.forms().each_form(FMRedraw);
    changed();
}

void CardView::use_books_currency()
{
    // switch_currency() toggles, so it may run only while the other currency is shown.
    if (other_currency)
        switch_currency();
}

// ---- The words

std::string CardView::name() const
{
    const std::string own = card.logic->heading().name;
    return own.empty() ? std::string(card.archive.definition->name) : own;
}

void CardView::set_text(Code object, std::string text)
{
    // exchange() stores the new text and returns the old one, so an unchanged text never reaches
    // the window.
    if (std::exchange(texts[object], text) != text)
        WMSetText(record, object, text);
}

bool CardView::tell(std::string_view text)
{
    told = text;
    told_outcome = false;
    // A text too long for the foot leaves it empty, which is how show_heading() knows to put it in
    // the line under the heading. False means that it fits neither place.
    const bool fits_foot = WMTextFits(record, status_object, told);
    set_text(status_object, fits_foot ? told : "");
    changed();
    return fits_foot || WMTextFits(record, id("LINE"), told);
}

void CardView::tell_outcome(std::string_view text)
{
    tell(text);
    // Has to follow tell(), which resets the flag.
    told_outcome = true;
}

void CardView::tell_saved()
{
    // 0 means that nothing was saved, so a save at tick 0 counts as tick 1.
    saved_at = std::max(platform::ticks(), 1u);
    changed();
}

void CardView::entered(const CardForms::Part& part, Code field)
{
    last_entered = field;
    const bool is_locked = card.state() == CardState::viewing || card.logic->lock_reason;
    // Help for typing is left out where the form takes no keys; rows and parts without a form
    // count as taking them.
    const bool can_type = !is_locked && (part.rows || !part.form || FMTakesKeys(*part.form, field));
    help = can_type ? field_help(part.definition, field) : "";
    if (!is_locked && part.rows && part.place.role != FormRole::current_row)
        add_to_list(help, MGetString(id("HLRW")), " · ");
    show_help();
}

// A code's name that is cut beside it stands there whole.
void CardView::show_help()
{
    std::string name;
    // The first cut name found is used, and rows are left out.
    for (const CardForms::Part& part : card.forms().parts())
        if (part.form && !part.rows && name.empty())
            name = FMCutNote(*part.form, last_entered);
    const bool both = !name.empty() && !help.empty();
    set_text(id("HELP"), name + (both ? " · " : "") + help);
}

void CardView::show_heading()
{
    Heading heading = card.logic->heading();
    const std::string archive(card.archive.definition->name);
    if (template_mode)
        heading = {MGetString(id("TMPL")) + archive};
    if (other_currency)
        heading.chip = shown_currency_in_words();
    const bool is_new = card.state() == CardState::adding && !template_mode;
    // The archive's name isn't said twice: with archive "Clienti", "Rossi" becomes "Clienti –
    // Rossi", while "Clienti esteri" stays. This precedes the fallback names below, so they don't
    // get into the window's title.
    const std::string title = template_mode ? heading.name
        : heading.name.empty()              ? archive
        : heading.name.starts_with(archive) ? heading.name
                                            : archive + " – " + heading.name;
    // Slot 0 of texts holds the window's title, which belongs to no object.
    if (std::exchange(texts[0], title) != title)
        window->set_title(title);
    if (heading.name.empty())
        heading.name = is_new ? MGetString(id("NEWS")) : archive;
    else if (heading.chip.empty() && is_new)
        heading.chip = MGetString(id("CHNW"));
    const std::string saved = saved_at ? "\t" + MGetString(id("CHSV")) : "";
    // Name, chip and saved note are divided by tabs. With a note but no chip the middle stays
    // empty, so the note keeps its third place.
    set_text(
        id("HEAD"), heading.name + (heading.chip.empty() && !saved_at ? "" : "\t" + heading.chip) + saved);
    // The outcome of an action no longer holds once the card is modified; other messages stay.
    const bool is_past = told_outcome && card.logic->holder->arch_modified();
    if (!told.empty() && texts[status_object].empty() && !is_past)
        heading.line = told + (heading.line.empty() ? "" : " · ") + heading.line;
    set_text(id("LINE"), heading.line);
    const char* sign = card.has_notes() && !card.logic->keeps_notes() ? " •" : "";
    WMAddToButtonTitle(record, notes_object, 1, sign);
}

void CardView::refresh()
{
    for (const CardForms::Part& part : card.forms().parts())
        if (part.form && !part.rows)
            names.show(*part.form);
    show_help();
    constexpr std::uint32_t four_seconds = 240;  // ticks
    // Runs ahead of the test for stale, so the same call already draws the heading without the
    // note.
    if (saved_at && platform::ticks() - saved_at > four_seconds) {
        saved_at = 0;
        changed();
    }
    // The flag is cleared even for an empty card, which has no heading to draw.
    if (!std::exchange(stale, false) || card.state() == CardState::empty)
        return;
    show_heading();
    if (const Rows* rows = card.forms().rows())
        set_text(of_type("RIG"), rows->current().filled() ? card.logic->about(rows->current()) : "");
}

}
