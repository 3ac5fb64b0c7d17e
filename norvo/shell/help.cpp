#include "norvo/shell/help.h"

#include "kt4/windows/window.h"
#include "norvo/session/paths.h"
#include "norvo/session/session.h"

#include <filesystem>

namespace norvo {

static std::string page(const std::string& name)
{
    return resource_file("Help/" + name + ".html");
}

// An archive with a page of its own has it in a folder of its own, beside its pictures.
static std::string page_of_front_window()
{
    const Window* front = TopDocument();
    for (const auto& archive : zrt_udp.registry) {
        const ArchiveDef& definition = *archive->definition;
        if (!front
            || (MBMemberPtr(definition.list_member)->window != front
                && MBMemberPtr(definition.card_member)->window != front))
            continue;
        const std::string code = code_text(archive->code);
        if (const std::string own = page(code + '/' + code); std::filesystem::exists(own))
            return own;
    }
    return page("CheCosa");
}

void open_onlinehelp(Help wanted)
{
    const std::string wanted_page = wanted == Help::how_to ? page("Come") : page_of_front_window();
    if (std::filesystem::exists(wanted_page) && platform::open_document(wanted_page))
        return;
    GenericAlert("Impossibile accedere a: <" + wanted_page + "> errore: -1", 1, id("fmbt"));
}

}
