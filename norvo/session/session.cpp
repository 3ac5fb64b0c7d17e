/*
 * Holds the process's one session and, separately, whether a company is open.
 */
#include "norvo/session/session.h"

namespace norvo {

Session zrt_udp;

static bool open = false;

bool company_is_open()
{
    return open;
}

void set_company_open(bool is_open)
{
    open = is_open;
}

}
