Scene "launch" {
  Object "Start" {},
}
