#include "kt4/windows/message_box.h"

#include "kt4/forms/look.h"
#include "kt4/windows/window.h"

#include <algorithm>

namespace message_box {

namespace measure = forms::measure;

static constexpr int width = 440;
static constexpr int picture_side = 32;

namespace {

struct Choice {
    const char* title;
    std::int32_t answer;
};

struct Box {
    std::vector<Choice> choices;  // the last one is also the answer of Escape
    std::int32_t answer;
};

}

static std::vector<Choice> choices(std::uint32_t flags)
{
    constexpr Choice yes {"&Si", pressed_yes};
    constexpr Choice no {"&No", pressed_no};
    constexpr Choice cancel {"&Annulla", pressed_cancel};
    if (flags & ok_cancel)
        return {{"&OK", pressed_ok}, {cancel.title, 0}};
    if (flags & retry_cancel)
        return {{"&Riprova", pressed_retry}, cancel};
    if (flags & yes_no)
        return {yes, no};
    if (flags & yes_no_cancel)
        return {yes, no, cancel};
    return {{"&OK", pressed_ok}};
}

static const char* picture(std::uint32_t flags)
{
    constexpr std::uint32_t other_forms = 2;  // each picture has two bits
    return flags & (stop | stop * other_forms)      ? "error"
        : flags & (caution | caution * other_forms) ? "warning"
        : flags & (note | note * other_forms)       ? "info"
        : flags & (yes_no | yes_no_cancel)          ? "question"
                                                    : "";
}

static std::size_t default_button(std::uint32_t flags, std::size_t count)
{
    return std::min<std::size_t>(flags & third ? 2 : flags & second ? 1 : 0, count - 1);
}

// The default button stands at the right, the others to its left.
static forms::WindowObject make_buttons(const std::vector<Choice>& choices, std::size_t chosen)
{
    forms::ButtonsData data;
    data.action = forms::Action::tell;
    int right = 0;
    const auto place = [&right](forms::Button& button) {
        const int left = right - forms::button_width(button.title);
        button.place = {0, left, measure::button, right};
        right = left - measure::gap;
    };
    for (const Choice& choice : choices)
        data.buttons.push_back({.title = choice.title});
    data.buttons[chosen].look = forms::ButtonLook::primary;
    data.buttons[chosen].key = forms::button_key::enter;
    place(data.buttons[chosen]);
    for (std::size_t i = 0; i < data.buttons.size(); ++i)
        if (i != chosen)
            place(data.buttons[i]);
    constexpr int above = (measure::button_foot - measure::button) / 2;
    return {.id = id("butt"),
        .type = forms::ObjectType::buttons,
        .flags = forms::object_flag::takes_keys,
        .place = {-(above + measure::button), 0, -above, -measure::wide_margin},
        .data = std::move(data)};
}

static forms::WindowDescriptor describe(
    const Box& box, std::string_view text, std::string_view picture, std::size_t chosen)
{
    constexpr int margin = measure::wide_margin;
    const int left = margin + (picture.empty() ? 0 : picture_side + 16);
    const int height = std::max(picture.empty() ? 0 : picture_side,
        forms::text_height(text, forms::TextRole::value, width - margin - left - measure::scroll_bar));
    forms::WindowDescriptor window;
    window.smallest = {width, margin + height + margin + measure::button_foot};
    window.objects.push_back({.type = forms::ObjectType::frame,
        .place = {-measure::button_foot, 0, 0, 0},
        .data = forms::FrameData {.title = {}, .filled = true}});
    if (!picture.empty())
        window.objects.push_back({.type = forms::ObjectType::text,
            .place = {margin, margin, margin + picture_side, margin + picture_side},
            .data = forms::TextData {.text = std::string(picture), .role = forms::TextRole::picture}});
    window.objects.push_back({.id = id("MESG"),
        .type = forms::ObjectType::text,
        .place = {margin, left, margin + height, width - margin},
        .data = forms::TextData {.text = std::string(text), .role = forms::TextRole::value}});
    window.objects.push_back(make_buttons(box.choices, chosen));
    return window;
}

static std::int32_t box_procedure(
    Window*, WMRecord* record, Code, WMMessage message, std::intptr_t, std::intptr_t button)
{
    if (message != WMMessage::action)
        return 0;
    Box& box = *reinterpret_cast<Box*>(record_owner(record));
    box.answer = box.choices.at(static_cast<std::size_t>(button) - 1).answer;
    set_close_request(record, 1);
    return 0;
}

std::int32_t show(std::uint32_t flags, std::string_view text)
{
    if (flags & beeps)
        platform::beep();
    Box box {choices(flags), 0};
    box.answer = box.choices.back().answer;
    const auto window = describe(box, text, picture(flags), default_button(flags, box.choices.size()));
    run_modal(WMNew(window, {.flags = window_data_flag::modal, .title = "Norvo"}, box_procedure,
        reinterpret_cast<std::intptr_t>(&box)));
    return box.answer;
}

}
