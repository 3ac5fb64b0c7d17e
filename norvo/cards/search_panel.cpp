#include "norvo/cards/search_panel.h"

#include "norvo/session/field_text.h"

#include <algorithm>
#include <utility>

namespace norvo {

static constexpr Code form_object = id("FM01");
static constexpr Code text_field = id("STRN");
static constexpr Code keys_object = id("KEYL");
static constexpr Code search_object = id("MODO");

static constexpr KeySearch searches[] = {KeySearch::from_start, KeySearch::exact, KeySearch::anywhere};

void offer_keys(WMRecord* record, Code popup, const std::vector<KeyName>& keys)
{
    std::vector<std::string> names;
    for (const KeyName& key : keys)
        names.push_back(key.name);
    if (!names.empty())
        WMSetPopup(record, popup, names);
}

void show_key(Window* window, WMRecord* record, Code popup, const std::vector<KeyName>& keys, int number)
{
    const auto shown = std::ranges::find(keys, number, &KeyName::number);
    if (shown != keys.end())
        WMSendMsg(window, record, popup, WMMessage::set, 0, shown - keys.begin() + 1);
}

SearchPanel::SearchPanel(const archinfo& archive, Window* window, WMRecord* record)
    : archive(archive)
    , window(window)
    , record(record)
    , keys(key_names(archive))
{
}

void SearchPanel::install()
{
    const FMUserProc rules = [this](FMDesc&, Code field, int phase, std::span<std::byte>) {
        if (phase > 0 && field == text_field)
            left = !std::exchange(just_failed, false) && !typed().empty();
        return 0;
    };
    WMSetField(record, form_object, rules);
}

void SearchPanel::opened()
{
    offer_keys(record, keys_object, keys);
    if (!keys.empty())
        choose_key(0);
    accept();
}

void SearchPanel::accept()
{
    WM_Focus(window, record, form_object);
}

void SearchPanel::choose_key(std::size_t place)
{
    chosen_key = place;
    const KeyName& key = keys[place];
    std::intptr_t number = 1;
    while (number < 3 && !(key.searches & static_cast<unsigned>(searches[number - 1])))
        ++number;
    search = searches[number - 1];
    show_key(window, record, keys_object, keys, key.number);
    WMSendMsg(window, record, search_object, WMMessage::hilite, 0, key.searches & 7);
    WMSendMsg(window, record, search_object, WMMessage::set, 0, number);
}

bool SearchPanel::used(Code object, int number)
{
    if (object == keys_object && number >= 1 && static_cast<std::size_t>(number) <= keys.size()) {
        key_was_chosen = true;
        choose_key(static_cast<std::size_t>(number) - 1);
    } else if (object == search_object && number >= 1 && number <= 3)
        search = searches[number - 1];
    else
        return object == keys_object || object == search_object;
    accept();
    return true;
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
    return find_records(archive, key.number, typed(), key.only_from_start ? KeySearch::from_start : search);
}

// Who types a name while the window still offers the code means the name: the first key that knows the text
// takes over, unless the person chose one.
std::vector<RecordSpec> SearchPanel::find_by_other_keys()
{
    for (std::size_t place = 0; place < keys.size() && !key_was_chosen; ++place) {
        const bool is_text = keys[place].check == 0;
        if (place == chosen_key || !is_text)
            continue;
        if (auto found = find_by(keys[place]); !found.empty()) {
            choose_key(place);
            return found;
        }
    }
    return {};
}

std::vector<RecordSpec> SearchPanel::find()
{
    left = false;
    if (WMGetWindow(window, record) > 0)
        return {};
    left = false;
    auto found = keys.empty() ? std::vector<RecordSpec> {} : find_by(keys[chosen_key]);
    if (found.empty())
        found = find_by_other_keys();
    if (found.empty()) {
        platform::beep();
        just_failed = true;
        accept();
    }
    return found;
}

}
