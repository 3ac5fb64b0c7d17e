// The last numbers and dates of the company's archives, for who must correct one.
#pragma once

namespace norvo {

void open_archive_status();

}
