// Addresses: which one to use for a host, and URLs that name it in place of the host.
#pragma once

#include <string>

struct NetworkUtils {
  static inline bool IsSupport_ipv6_only = false;  // addresses given by hand are then the last resort

  // Address families as phone systems number them. A host name without dots is taken for an IPv6 address.
  enum IpType { Unknown = -1, IPv4 = 2, IPv6 = 23 };
  static int GetIpType(const std::string& ipstr);

  // A random one of the comma-separated addresses. If there are none, the name is looked up, which may take a while.
  static std::string GetBestIp(const std::string& host, const std::string& def_ips_str);

  // The part between "http://" and the path, with the port; empty for other schemes.
  static std::string GetHostNameByUrl(const std::string& url);
  // Sets `host` to the value for the request's "host" header; empty when the URL is unchanged.
  static std::string ReplaceHost2Ip(const std::string& url, const std::string& default_ips, std::string& host);
};
