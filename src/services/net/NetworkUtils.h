// Addresses: which one to use for a host, and URLs that name it in place of the host.
#pragma once

#include <string>

struct NetworkUtils {
  static inline bool IsSupport_ipv6_only = false;  // addresses given by hand are then the last resort

  // As operating systems of phones number the families. A host name without dots passes for an IPv6 address.
  enum IpType { Unknown = -1, IPv4 = 2, IPv6 = 23 };
  static int GetIpType(const std::string& ipstr);

  // One of the comma-separated addresses, by chance. Without any, the name is looked up, which may take a while.
  static std::string GetBestIp(const std::string& host, const std::string& def_ips_str);

  // What stands between "http://" and the path, the port included; empty for other schemes.
  static std::string GetHostNameByUrl(const std::string& url);
  // `host` receives what the server is to be told in the "host" header; empty when the URL stays as it is.
  static std::string ReplaceHost2Ip(const std::string& url, const std::string& default_ips, std::string& host);
};
