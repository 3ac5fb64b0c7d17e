// Steps for files that travel between installations.
#include "tests/drive/steps.h"
#include "tests/drive/story.h"
#include "tests/transfers/branches.h"
#include "tests/transfers/file_server.h"

namespace drive {

// The server stays for the whole story; each desk types its address.
static void fill_address_of_server(Story& story, const Line& line)
{
    static const FileServer server;
    if (std::filesystem::is_empty(server.folder))
        link_branches(server.folder);
    story.fill(line.rest, server.host);
}

static const Steps steps {
    {"fill the server", fill_address_of_server},
};

}
