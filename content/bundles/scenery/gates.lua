-- Start gates: two posts, a beam with a chequered board, and a string of bulbs or flags from post to post.
local function Gate(name, o)
  local parts = {}
  local function add(part) parts[#parts + 1] = part end
  for _, side in ipairs {-1, 1} do
    add {lathe = {0.5, -1, 0.42, 7.6}, steps = 7, at = {side * 10.6, 0, 0}, color = o.post, dark = o.postdark}
    add {lathe = {0.75, 7.6, 0, 8.5}, steps = 7, at = {side * 10.6, 0, 0}, color = o.cap}
    if o.lamp then
      add {lathe = {0.34, 4.6, 0.5, 5.5}, steps = 6, at = {side * 9.4, 0, 0}, color = "#fff3c0", dark = o.lamp, part = 2}
      add {tube = {0.07, side * 10.6, 5.6, 0, side * 9.2, 5.6, 0}, steps = 4, color = o.post, dark = o.postdark}
    end
    for i = 0, (o.bands or 0) - 1 do add {lathe = {0.52, 0.7 + i * 2, 0.5, 1.6 + i * 2}, steps = 7, at = {side * 10.6, 0, 0}, color = o.cap} end
  end
  add {tube = {0.34, -11.4, 6.9, 0, 11.4, 6.9, 0}, steps = 6, color = o.post, dark = o.postdark}
  for _, face in ipairs {{-0.36, -90}, {0.36, 90}} do
    for i = 0, 15 do
      for row = 0, 1 do
        local tint = (i + row) % 2 == 0 and "#ffffff" or "#22314f"
        add {plane = {1, 0.8}, at = {i - 7.5, 5.3 + row * 0.8, face[1]}, turn = {face[2], 0, 0}, color = tint, dark = tint, part = 2}
      end
    end
  end
  local function sag(x) return 4.7 - 0.9 * (1 - (x / 10) ^ 2) end
  local cord = {0.04}
  for i = -4, 4 do for _, n in ipairs {i * 2.6, sag(i * 2.6), -0.3} do cord[#cord + 1] = n end end
  add {tube = cord, steps = 3, color = o.postdark}
  for i = 0, 16 do
    local x, tint = i * 1.25 - 10, o.string[i % #o.string + 1]
    local at = {x, sag(x), -0.3}
    if o.bulb then
      add {ball = o.bulb, steps = 3, at = at, color = tint, dark = tint, part = 2}
    else
      add {group = {{plane = {0.9, 0.75}, steps = 2, at = {0, -0.45, 0}, turn = {0, 0, -90}, color = tint, dark = tint, part = 4}}, at = at, turn = {0, 90, 0}}
    end
  end
  Model(name)(parts)
end

Gate("nightgate", {post = "#c08a5c", postdark = "#6e4a44", cap = "#dfe8ff", lamp = "#ffb84d", string = {"#ffe27a", "#ff8f6b", "#8fe3ff"}, bulb = 0.2})
Gate("baygate", {post = "#ffffff", postdark = "#d5e6f2", cap = "#ff6f61", bands = 3, string = {"#ffd23f", "#ff6f61", "#2ec4c6", "#ffffff"}})
