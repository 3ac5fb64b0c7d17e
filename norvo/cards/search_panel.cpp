/*
 * Looks up cards by a typed text, first with the chosen key and way of comparing, and, when that
 * gives nothing, with other codes, other keys and columns that have no key. find() leads this: it
 * tries the chosen key, hands over to find_in_other_ways(), and beeps and keeps the caret when
 * both come back empty. A search that succeeds elsewhere moves the popup and buttons to what found
 * it, or leaves a description in found_in. The field's rule sets left when a text is ready to be
 * looked for, and not_found holds it back after a failure. opened() needs the field that install()
 * sets up.
 */
#include "norvo/cards/search_panel.h"

#include "kt4/base/text.h"
#include "kt4/windows/object_calls.h"
#include "norvo/session/alerts.h"
#include "norvo/session/field_text.h"
#include "norvo/session/program_options.h"

#include <algorithm>
#include <utility>

namespace norvo {

static constexpr Code form_object = id("FM01");
static constexpr Code text_field = id("STRN");
static constexpr Code keys_object = id("KEYL");
static constexpr Code search_object = id("MODO");

// The order counts twice: button n of the search object means entry n - 1, and a key gets the
// first of these ways that it allows.
static constexpr KeySearch searches[] = {KeySearch::from_start, KeySearch::exact, KeySearch::anywhere};

void offer_keys(WMRecord* record, Code popup, const std::vector<KeyName>& keys)
{
    std::vector<std::string> names;
    for (const KeyName& key : keys)
        names.push_back(key.name);
    if (!names.empty())
        WMSetPopup(record, popup, names);
}

void show_key(WMRecord* record, Code popup, const std::vector<KeyName>& keys, int number)
{
    const auto shown = std::ranges::find(keys, number, &KeyName::number);
    // Popup values count from 1: the key at index 2 is shown as 3. An unknown number leaves the
    // popup as it was.
    if (shown != keys.end())
        WMSetValue(record, popup, shown - keys.begin() + 1);
}

std::string search_failed(std::int32_t code)
{
    return "La ricerca non è riuscita. " + failure_in_words(code);
}

// The archive and the logic are kept by reference and must outlive the panel. The keys are read
// once, here.
SearchPanel::SearchPanel(const archinfo& archive, const ListLogic& logic, Window* window, WMRecord* record)
    : archive(archive)
    , logic(logic)
    , window(window)
    , record(record)
    , keys(key_names(archive))
{
}

void SearchPanel::install()
{
    // The rule holds this panel's address, so the panel may not move or end while the window can
    // still call it.
    const FMUserProc rules = [this](FMDesc&, Code field, int phase, std::span<std::byte>) {
        // The exchange forgets the failed text at once, so it is held back a single time: after
        // "ros" found nothing, leaving the field gives false, and leaving it again with "ros"
        // gives true.
        if (phase > 0 && field == text_field)
            left = std::exchange(not_found, {}) != typed() && !typed().empty();
        return 0;
    };
    WMSetField(record, form_object, rules);
}

void SearchPanel::opened()
{
    offer_keys(record, keys_object, keys);
    // Without a first_key the key numbered 1 is meant; if the archive has no such number, the
    // first in the list is taken.
    const auto first = std::ranges::find(keys, logic.first_key ? logic.first_key() : 1, &KeyName::number);
    if (!keys.empty())
        choose_key(first == keys.end() ? 0 : static_cast<std::size_t>(first - keys.begin()));
    accept();
}

void SearchPanel::accept()
{
    WM_Focus(window, record, form_object);
}

void SearchPanel::choose_search(const KeyName& key)
{
    const auto allowed = [&key](KeySearch way) { return key.searches & static_cast<unsigned>(way); };
    const bool prefers_anywhere = is_on(program_option::finds_anywhere);
    const auto* first = std::ranges::find_if(searches, allowed);
    // The option for searching anywhere counts only where the key allows it. A key that allows
    // none of the three ways falls back to anywhere as well.
    if (first == std::end(searches) || (prefers_anywhere && allowed(KeySearch::anywhere)))
        first = std::ranges::find(searches, KeySearch::anywhere);
    // This replaces the way in use, even one chosen by hand; callers that need another must set it
    // after choose_key().
    search = *first;
    WMEnableButtons(record, search_object, key.searches & 7);
    WMSetValue(record, search_object, static_cast<std::intptr_t>(search));
}

// The field takes what the key takes, and keeps what was typed as far as that goes. Who hasn't chosen a key
// may type a name for a number, though.
void SearchPanel::choose_key(std::size_t place)
{
    chosen_key = place;
    const KeyName& key = keys[place];
    show_key(record, keys_object, keys, key.number);
    choose_search(key);
    // The check stays 0 until the person picks a key, which is what lets a name be typed where a
    // number belongs.
    const std::uint16_t check = key_was_chosen ? key.check : 0;
    const FormHandle form = object_form(record, form_object);
    const std::string before = typed();
    // All or nothing: the text goes back as it was when key_value() can make a value of it for
    // this key, and otherwise the field is emptied.
    if (form && FMSetCheck(*form, text_field, check) != check && check != 0)
        type(key_value(archive, key.number, before).empty() ? std::string() : before);
}

void SearchPanel::type(std::string_view text)
{
    const FormHandle form = object_form(record, form_object);
    if (!form)
        return;
    store_text(field_bytes(FMKt2Image(*form), text_field), from_utf8(text));
    FMPrepareDisplay(*form);
}

void SearchPanel::show_found_by(int key)
{
    const auto found = std::ranges::find(keys, key, &KeyName::number);
    if (found != keys.end())
        choose_key(static_cast<std::size_t>(found - keys.begin()));
}

std::string SearchPanel::in_words() const
{
    // found_in is set when a column without a key found the cards, and it holds until the next
    // find() clears it.
    return !found_in.empty() ? found_in : in_words(keys.empty() ? "" : keys[chosen_key].name);
}

std::string SearchPanel::in_words(const std::string& what) const
{
    // This reads search as it is now, so it must be called while search still holds the way that
    // was tried. With exact and "rossi", Ragione sociale gives: Ragione sociale è "rossi".
    const std::string_view how = search == KeySearch::exact ? " è \""
        : search == KeySearch::anywhere                     ? " contiene \""
                                                            : " inizia con \"";
    return what + std::string(how) + typed() + '"';
}

std::string SearchPanel::nothing_found() const
{
    if (typed().empty())
        return "Scrivi che cosa cercare";
    // The hint is given only if searching anywhere hasn't been tried already and the chosen key
    // can do it.
    const bool may_find_more = search != KeySearch::anywhere && !looks_anywhere_too() && !keys.empty()
        && keys[chosen_key].searches & static_cast<unsigned>(KeySearch::anywhere);
    return "Nessuna scheda trovata con \"" + typed() + '"'
        + (may_find_more ? ": prova \"In qualunque punto\"" : "");
}

bool SearchPanel::used(Code object, int number)
{
    if (object == keys_object && number >= 1 && static_cast<std::size_t>(number) <= keys.size()) {
        // Set before choose_key(), which looks at it to decide whether the key's check applies.
        key_was_chosen = true;
        choose_key(static_cast<std::size_t>(number) - 1);
    } else if (object == search_object && number >= 1 && number <= 3) {
        way_was_chosen = true;
        search = searches[number - 1];
    } else
        return object == keys_object || object == search_object;
    accept();
    // Set after accept(), because moving the focus may run the field's rule, which assigns left
    // too.
    left = !typed().empty();  // in another way it may be found
    return true;
}

bool SearchPanel::has_caret() const
{
    const FormHandle form = object_form(record, form_object);
    return form && FMActiveField(*form) > 0;
}

bool SearchPanel::text_left()
{
    return std::exchange(left, false);
}

std::string SearchPanel::typed() const
{
    const FormHandle form = object_form(record, form_object);
    if (!form)
        return {};
    return field_text(field_bytes(FMKt2Image(*form), text_field));
}

std::vector<RecordSpec> SearchPanel::find_by(const KeyName& key) const
{
    return find_by_key(archive, logic, key, {typed(), search});
}

// Who types a name while the window still offers the code means the name: the first key that knows the text
// takes over, unless the person chose one.
std::vector<RecordSpec> SearchPanel::find_by_other_keys()
{
    for (std::size_t place = 0; place < keys.size() && !key_was_chosen; ++place) {
        // find() has already asked the chosen key.
        if (place == chosen_key || !may_mean(archive, keys[place], typed()))
            continue;
        // The search runs in the caller's way. choose_key() then puts the key's own way in search,
        // which find_in_other_ways() corrects.
        if (auto found = find_by(keys[place]); !found.empty()) {
            choose_key(place);
            return found;
        }
    }
    return {};
}

// Who has chosen no way finds "Comune di Valfonda" by "comune", and by "valfonda" too.
bool SearchPanel::looks_anywhere_too() const
{
    // The length is in UTF-8 bytes, so an accented letter counts as two.
    return !way_was_chosen && typed().size() >= least_within_names;
}

std::vector<RecordSpec> SearchPanel::take(FoundInColumn shown)
{
    // The words are made now, before find_in_other_ways() puts the former way back.
    found_in = shown.records.empty() ? std::string() : in_words(shown.title);
    return std::move(shown.records);
}

std::vector<RecordSpec> SearchPanel::take(CalledSo known)
{
    show_found_by(known.key);
    // After show_found_by(), which would otherwise overwrite it with the key's own way.
    search = known.way;
    WMSetValue(record, search_object, static_cast<std::intptr_t>(search));
    return std::move(known.cards);
}

// Who has the text in full as a code comes first, then names: many columns have no key, and are read from end
// to end.
std::vector<RecordSpec> SearchPanel::find_in_other_ways()
{
    const bool chose_nothing = !key_was_chosen && !way_was_chosen;
    if (chose_nothing)
        if (CalledSo known = find_with_other_code(archive, logic, typed()); !known.cards.empty())
            return take(std::move(known));
    const KeySearch own = search;
    // A way chosen by hand is the only one tried. Otherwise texts are compared from the start,
    // then anywhere if they are long enough.
    std::vector<KeySearch> ways {way_was_chosen ? own : KeySearch::from_start};
    if (looks_anywhere_too())
        ways.push_back(KeySearch::anywhere);
    const std::string text = typed();
    std::vector<RecordSpec> found;
    // Within one way the keys go before the added columns, and the first way that finds something
    // ends the loop.
    for (auto way = ways.begin(); way != ways.end() && found.empty(); ++way) {
        search = *way;
        found = find_by_other_keys();
        // A key that took over but doesn't allow this way keeps the one choose_search() gave it.
        if (found.empty() || keys[chosen_key].searches & static_cast<unsigned>(*way))
            search = *way;  // the key that took over began with its own
        if (found.empty() && !key_was_chosen)
            found = take(find_in_added_columns(logic, {text, search}));
    }
    if (found.empty() && chose_nothing)
        if (CalledSo known = find_as_said(archive, logic, text); !known.cards.empty())
            return take(std::move(known));
    if (found.empty() && !key_was_chosen)
        found = take(find_in_chosen_columns(archive, {text, search}));
    // If nothing was found, or a column found it, no key took over, so the way from before comes
    // back. Otherwise the buttons must show the way that succeeded.
    if (found.empty() || !found_in.empty())
        search = own;
    else
        WMSetValue(record, search_object, static_cast<std::intptr_t>(search));
    return found;
}

std::vector<RecordSpec> SearchPanel::find()
{
    left = false;
    if (WMGetWindow(window, record) > 0)
        return {};
    // Cleared again, since the call above may run the field's rule, and this text is being looked
    // for already.
    left = false;
    found_in.clear();
    auto found = keys.empty() ? std::vector<RecordSpec> {} : find_by(keys[chosen_key]);
    if (found.empty() && !typed().empty())
        found = find_in_other_ways();
    if (found.empty()) {
        platform::beep();
        not_found = typed();
        accept();
    }
    return found;
}

}
