// The real way to a server: libcurl carries the files, ftplib deletes them. Both are loaded with the first
// transfer.
#pragma once

#include "kt4/transfers/transfers.h"

class Internet final : public Transfers {
public:
    Result get(const Kt2InetSession& server, const std::string& path, const Take& take) override;
    Result put(const Kt2InetSession& server, const FileSpec& file, const std::string& path) override;
    Result rename(const Kt2InetSession& server, const std::string& from, const std::string& to) override;
    Result remove(const Kt2InetSession& server, const std::string& path) override;
    Result names(
        const Kt2InetSession& server, const std::string& folder, std::vector<std::string>& names) override;
};
