/*
 * Chooses the address for a host and rewrites URLs to use it. ReplaceHost2Ip cuts the host out
 * with GetHostNameByUrl, has GetBestIp choose between the given addresses and a lookup, and puts
 * the result in its place. A failed lookup is logged and replaced by the best value at hand.
 */
#include "net/NetworkUtils.h"

#include <netdb.h>

#include <algorithm>
#include <memory>

#include "core/Random.h"
#include "core/StringUtils.h"
#include "core/TextFormat.h"
#include "engine/Console.h"

using engine::console::Info;

static constexpr std::string_view kHttp = "http://";

static bool ConsistsOf(std::string_view text, bool (*allowed)(char)) {
  // Empty text is refused here, since all_of alone would accept it; an empty host therefore has
  // the type Unknown.
  return !text.empty() && std::all_of(text.begin(), text.end(), allowed);
}
static bool IsDigit(char c) { return c >= '0' && c <= '9'; }
static bool IsLetterOrDigit(char c) { return IsDigit(c) || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }

int NetworkUtils::GetIpType(const std::string& ipstr) {
  // Has to come first, because plain digits would pass the second test too. "12.5" counts as IPv4,
  // "a1:b2" as IPv6 and "h-1" as neither. Only the characters are checked, not the form.
  if (ConsistsOf(ipstr, [](char c) { return IsDigit(c) || c == '.'; })) return IPv4;
  if (ConsistsOf(ipstr, [](char c) { return IsLetterOrDigit(c) || c == ':'; })) return IPv6;
  return Unknown;
}

// The first address of the name, as text; throws what the system says when there is none.
static std::string LookUp(const std::string& host) {
  addrinfo wanted{}, *found = nullptr;
  // Without a socket type the system may list the same address once for each type.
  wanted.ai_socktype = SOCK_STREAM;
  if (int error = getaddrinfo(host.c_str(), nullptr, &wanted, &found)) throw std::runtime_error(gai_strerror(error));
  // Frees the list on every way out, including the throw below.
  std::unique_ptr<addrinfo, decltype(&freeaddrinfo)> owner(found, &freeaddrinfo);
  char text[NI_MAXHOST];
  if (int error = getnameinfo(found->ai_addr, found->ai_addrlen, text, sizeof(text), nullptr, 0, NI_NUMERICHOST))
    throw std::runtime_error(gai_strerror(error));
  return text;
}

std::string NetworkUtils::GetBestIp(const std::string& host, const std::string& def_ips_str) {
  if (GetIpType(host) != Unknown) return host;
  auto given = StringUtils::ParseStringArr(def_ips_str, ',');
  std::string candidate;
  if (!given.empty()) candidate = given[static_cast<size_t>(Random::Range(0, static_cast<int>(given.size())))];
  // On a network with IPv6 only, the candidate is kept back for the case that the lookup fails.
  if (!candidate.empty() && !IsSupport_ipv6_only) return candidate;
  try {
    return LookUp(host);
  } catch (const std::exception& error) {
    Info(Format("GetBestIp, host:{0}, error:{1}", host, error.what()));
    // The caller gets a usable text in any case, at worst the name itself.
    return candidate.empty() ? host : candidate;
  }
}

std::string NetworkUtils::GetHostNameByUrl(const std::string& url) {
  if (!url.starts_with(kHttp)) return "";
  size_t end = url.find('/', kHttp.size());
  // Without a slash after the host, npos as the length takes everything to the end.
  return url.substr(kHttp.size(), end == url.npos ? end : end - kHttp.size());
}

std::string NetworkUtils::ReplaceHost2Ip(const std::string& url, const std::string& default_ips, std::string& host) {
  host = GetHostNameByUrl(url);
  // The host becomes a line of the request, so it must not hold anything that could add another line.
  if (!ConsistsOf(host, [](char c) {
        return IsLetterOrDigit(c) || std::string_view(".-_:[]").find(c) != std::string_view::npos;
      })) {
    Info("ReplaceHost2Ip, GetHostNameByUrl failed! url:" + url);
    // An empty `host` tells the caller that no header is needed.
    host.clear();
    return url;
  }
  if (host.starts_with('[')) return url;  // is an address already
  size_t colon = host.find(':');
  // The port is cut off for the choice and put back below: "h-1:80" is looked up as "h-1". Without
  // a colon the whole host is used.
  std::string ip = GetBestIp(host.substr(0, colon), default_ips);
  // An IPv6 address needs brackets in a URL, or its colons would be taken for the one before the
  // port.
  if (ip.find(':') != ip.npos) ip = "[" + ip + "]";
  if (colon != host.npos) ip += host.substr(colon);
  return std::string(kHttp) + ip + url.substr(kHttp.size() + host.size());
}
