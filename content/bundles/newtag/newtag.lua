Template "NewTagItem" {rect = {w = 48, h = 48}, Image {sprite = ui "star", color = paint "white", raycastTarget = false}}
