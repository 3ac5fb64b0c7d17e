/*
 * Maps the program's font names to families of the machine and applies them to the current port's
 * font. A slot number is an index into one shared table, whose names can be changed while the
 * program runs. WPU_NewFontIndirect turns a description into family, style and size, and
 * WPU_GetCurrentFont goes the other way by looking up the family's name.
 */
#include "kt4/platform/program_fonts.h"

#include "kt4/base/text.h"

#include <algorithm>
#include <array>

namespace {

constexpr int plain_size = 12;

struct Slot {
    std::string name;
    std::string local_name;
    int size = 0;  // 0 = plain_size
};

// Entries must keep their order, since their places are the slot numbers. The rest of the array
// has empty names and size 0.
std::array<Slot, 40> slots {{
    {"system", "Lucida Grande"},
    {"monaco", "Monaco"},
    {"geneva", "Geneva"},
    {"courier", "Courier"},
    {"times", "Times"},
    {"palatino", "Palatino"},
    {"symbol", "Symbol"},
    {"Vellora9", "Geneva", 9},
    {"Vellora10", "Geneva", 10},
    {"Vellora12", "Geneva", 12},
    {"Tresolo9", "Monaco", 9},
    {"Tresolo12", "Monaco", 12},
    {"Dorlin12", "Lucida Grande", 12},
    {"helvetica", "Helvetica"},
    {"Helvetica10", "Helvetica", 10},
    {"Helvetica12", "Helvetica", 12},
    {"Vellora", "Vellora"},
    {"Tresolo", "Monaco"},
    {"Dorlin", "Dorlin"},
    {"bookman", "Bookman"},
    {"arial", "Arial"},
    {"arial black", "Arial Black"},
    {"arial narrow", "Arial Narrow"},
    {"comic sans ms", "Comic Sans MS"},
    {"courier new", "Courier New"},
    {"georgia", "Georgia"},
    {"lucida grande", "Lucida Grande"},
    {"times new roman", "Times New Roman"},
    {"trebuchet MS", "trebuchet MS"},
    {"verdana", "Verdana"},
    {"tahoma", "Tahoma"},
    {"code39", "3 of 9 Barcode"},
}};

Slot* find_slot(int slot)
{
    const auto place = static_cast<std::size_t>(slot);
    return slot >= 0 && place < slots.size() ? &slots[place] : nullptr;
}

int slot_with(std::string Slot::*member, std::string_view name)
{
    // The first match wins: "Geneva" as a local name gives slot 2, not 7, which shares it. An
    // empty name matches nothing; otherwise it would find a free slot.
    const auto found = std::ranges::find_if(
        slots, [=](const Slot& slot) { return !name.empty() && stricmp(slot.*member, name) == 0; });
    return found == slots.end() ? -1 : static_cast<int>(found - slots.begin());
}

}

int WPU_FontFromWPUName(std::string_view name)
{
    return slot_with(&Slot::name, name);
}

int WPU_FontFromLocalName(std::string_view name)
{
    return slot_with(&Slot::local_name, name);
}

std::string WPU_FontName(int slot)
{
    const Slot* found = find_slot(slot);
    return found ? found->name : std::string();
}

std::string WPU_FontLocalName(int slot)
{
    const Slot* found = find_slot(slot);
    return (found ? found : slots.data())->local_name;
}

int font_slot_size(int slot)
{
    const Slot* found = find_slot(slot);
    return found ? found->size : 0;
}

bool WPU_SetFontNames(int slot, std::string_view name, std::string_view local_name)
{
    Slot* found = find_slot(slot);
    // Only names change here: slot 7 under another name still has size 9.
    if (found && !name.empty())
        found->name = name;
    if (found && !local_name.empty())
        found->local_name = local_name;
    return found;
}

int WPU_MacFontNumber(int slot)
{
    return platform::font_family(WPU_FontLocalName(slot));
}

FontDescription WPU_GetCurrentFont()
{
    const Font& font = platform::port().font;
    // Slots that share a family can't be told apart: a family named Monaco gives slot 1, even if
    // it was set through slot 11. The size is reported separately.
    const int slot = WPU_FontFromLocalName(platform::font_family_name(font.family));
    return {slot < 0 ? FontDescription::as_it_is : slot, static_cast<int>(font.style),
        static_cast<int>(font.size)};
}

void WPU_NewFontIndirect(const FontDescription& description)
{
    Font& font = platform::port().font;
    // as_it_is keeps the family, while another number outside the table takes that of the first
    // slot.
    if (description.slot != FontDescription::as_it_is)
        font.family = WPU_MacFontNumber(description.slot);
    if (description.face != FontDescription::as_it_is)
        font.style = static_cast<unsigned>(description.face);
    if (description.size == 0) {
        // Slot 7 gives 9. Slot 2 has no size of its own and gives 12, as does as_it_is, which lies
        // outside the table.
        const int its_own = font_slot_size(description.slot);
        font.size = its_own ? its_own : plain_size;
    } else if (description.size != FontDescription::same_size) {
        font.size = description.size;
    }
}

FontInfo WPU_GetFontInfo()
{
    using platform::TextMetrics;
    const Font& font = platform::port().font;
    // The width of W is taken as the widest.
    return {TextMetrics::ascent(font), TextMetrics::descent(font), TextMetrics::leading(font),
        TextMetrics::width("W", font)};
}
