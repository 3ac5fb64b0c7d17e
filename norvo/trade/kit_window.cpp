/*
 * Shows the kit's description and answers the count typed beneath it, or nothing when the window
 * is cancelled; an unattended run takes the count that the options begin with.
 */
#include "norvo/trade/kit_window.h"

#include "common/errors.h"
#include "norvo/prints/panel.h"
#include "norvo/session/unattended.h"
#include "panels/HMKT.h"

namespace norvo {

namespace {

class KitWindow final : public Panel<HMKT::Options> {
public:
    explicit KitWindow(std::string_view description) { set_text(std::string(description)); }

private:
    Refusal check() override
    {
        // The test is for zero alone, so a negative count passes it.
        return options.count.sign() == 0 ? Refusal {refusal::invalid_value, options.count} : Refusal {};
    }
};

}

std::optional<rules::Dec> ask_kit_count(std::string_view description)
{
    KitWindow window(description);
    if (unattended())
        return window.options.count;
    return window.ask() ? std::optional(window.options.count) : std::nullopt;
}

}
