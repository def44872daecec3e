Picture "main" {
  size = {64, 64}, {box = {0, 0, 64, 64, 0}, fill = palette.red},
  {circle = {16, 16, 9}, fill = palette.white}, {circle = {48, 48, 9}, fill = palette.white},
}
