/*
 * Collects console messages and caught exceptions, and watches for objects that outlive their use.
 * OnLogCallback sorts messages by kind into bounded lists; warnings and errors also go to the log
 * file, and errors raise OnErrorEvent. HandleException logs an exception and then raises
 * OnExceptionEvent. LeakManager holds weak references, so watching an object does not keep it
 * alive.
 */
#include "core/MyExpception.h"

#include <algorithm>

#include "core/Log.h"
#include "core/StringUtils.h"

using engine::MessageKind;

std::string TextOfException(const std::exception_ptr& e) {
  if (!e) return "none";
  try {
    std::rethrow_exception(e);
  } catch (const std::exception& error) {
    return error.what();
  } catch (...) {
    return "unknown exception";
  }
}

// "space::Class::Function(arguments)" becomes "Class.Function".
static std::string ShortName(std::string name) {
  // The arguments go first, since they may contain "::" themselves. For "a::B::F(int)" the last
  // "::" is then at 4 and the one before at 1, so the type begins at 3 and the result is "B.F".
  name = name.substr(0, name.find('('));
  size_t function = name.rfind("::");
  if (function == name.npos) return name;
  // With "::" at 0 there is nothing to search before it, and function - 1 would wrap round to
  // npos.
  size_t type = function == 0 ? name.npos : name.rfind("::", function - 1);
  size_t begin = type == name.npos ? 0 : type + 2;
  return name.substr(begin, function - begin) + "." + name.substr(function + 2);
}

std::string CallSite::Describe(int start, int count) const {
  std::string text = time.LongTime() + " : ";
  for (int i = start; i < start + count && i < static_cast<int>(frames.size()); ++i)
    text += ShortName(engine::console::FunctionAt(frames[static_cast<size_t>(i)])) + " ";
  return text;
}

template <class Book>
engine::Event<MessageKind, const std::string&> ExceptionCapture<Book>::OnErrorEvent;
template <class Book>
engine::Event<const std::exception_ptr&> ExceptionCapture<Book>::OnExceptionEvent;
template <class Book>
MaxSizeList<std::string> ExceptionCapture<Book>::_err_list(max_logs);
template <class Book>
MaxSizeList<std::string> ExceptionCapture<Book>::_warn_list(max_logs);
template <class Book>
MaxSizeList<std::string> ExceptionCapture<Book>::_info_list(max_logs);

template <class Book>
void ExceptionCapture<Book>::OnLogCallback(const std::string& condition, const std::string& stackTrace,
                                           MessageKind type) {
  std::string text = StringUtils::Trim(condition);
  if (type == MessageKind::Information) return _info_list.Add(std::move(text));
  if (type == MessageKind::Warning) {
    _warn_list.Add(text);
    return Log::Log2File(text);
  }
  text += Format(", stackTrance:{0}, tmplog:{1}", StringUtils::Limit(StringUtils::Trim(stackTrace), MAX_STACK_TRACE),
                 Log::GetTempLog());
  // Stored before the event is raised, so that handlers already find this message in ErrorList.
  _err_list.Add(text);
  OnErrorEvent.Raise(type, text);
  Log::Log2File(text);
}

template <class Book>
void ExceptionCapture<Book>::ClearLogs() {
  _err_list.Clear();
  _warn_list.Clear();
  _info_list.Clear();
}

template <class Book>
std::string ExceptionCapture<Book>::GetFramesDesc(int start, int count) {
  return CallSite{}.Describe(start, count);
}

template <class Book>
bool ExceptionCapture<Book>::HandleException(const std::exception_ptr& e) {
  Log::LogError("MyExpception.HandleException, e:{0}", TextOfException(e));
  OnExceptionEvent.Raise(e);
  return true;
}

// The member definitions are in this source file, so other files can link only to the instances
// made here; a further Book needs its own line.
template class ExceptionCapture<GameBook>;
template class ExceptionCapture<DownloadBook>;

std::vector<LeakManager::Watched> LeakManager::_obj_list;
int LeakManager::_dirty_count = 0;

void LeakManager::Add(Watched watched) {
  _obj_list.push_back(std::move(watched));
  // The first 100 additions return here; the 101st resets the count and sweeps, so the cost of a
  // sweep is spread over many additions.
  if (++_dirty_count <= 100) return;
  _dirty_count = 0;
  MiniSize();
}

void LeakManager::MiniSize() {
  std::erase_if(_obj_list, [](const Watched& watched) { return watched.object.expired(); });
}

std::string LeakManager::Dump() {
  std::vector<std::string> lines;
  for (const Watched& watched : _obj_list)
    if (!watched.object.expired()) lines.push_back(Format("name:{0}, value:{1}", watched.type, watched.text()));
  // Sorted by text, so the order of creation does not matter when two dumps are compared.
  std::sort(lines.begin(), lines.end());
  std::string text = "LeakManager.Dump";
  for (const std::string& line : lines) text += "\n" + line;
  return text;
}
