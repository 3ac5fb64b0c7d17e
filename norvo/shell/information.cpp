/*
 * Gathers the version, the archive and settings folders and, only while a company is open, its
 * file into a single alert.
 */
#include "norvo/shell/information.h"

#include "norvo/session/paths.h"
#include "norvo/session/session.h"

namespace norvo {

static constexpr const char* ProgVersion = "4.7.11y";

void open_information()
{
    const std::string open = company_is_open() ? "\nArchivio aperto: " + zrt_udp.company_file : "";
    GenericAlert(std::string("Norvo vers. ") + ProgVersion + "\n\nArchivi: " + program_folder()
            + "\nImpostazioni: " + settings_folder() + open,
        0, id("cont"));
}

}
