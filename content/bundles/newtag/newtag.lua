Template "NewTagItem" {rect = {fill = true}, LayoutElement {ignoreLayout = true}, NewTag {ImgIcon = ref "Icon"},
  Image "Icon" {rect = {w = 56, h = 56, anchor = "topright"}, sprite = ui "star", raycastTarget = false}}
